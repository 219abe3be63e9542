using System.Globalization;
using System.Reflection;
using Stagix;
using Varnolo.Avatars;
using Varnolo.Core.Utilities;
using Varnolo.LegacyBoard.Displays;
using Varnolo.Match.Online.Identity;
using Varnolo.Ui.Map;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Pages;
using TextWriter = Varnolo.Ui.Toolkit.Displays.TextWriter;

namespace Varnolo.Debug.Qa;

/// <summary>
/// The methods of the game's components that testers can call, and the values that they often change. The lists are in this project so that players' builds
/// don't contain them.
/// </summary>
internal static class MarkedMembers
{
    private static readonly (Type Component, string Method, string Name)[] Methods =
    [
        (typeof(PointRankQAScript), nameof(PointRankQAScript.AnnounceBrilliantMove), "Show Encouragement"),
        (typeof(PointRankQAScript), nameof(PointRankQAScript.GetRank), "Get Rank"),
        (typeof(PointRankQAScript), nameof(PointRankQAScript.AddPoints), "Add Points"),
        (typeof(PointRankQAScript), nameof(PointRankQAScript.Tie), "Tie Game"),
        (typeof(PointRankQAScript), nameof(PointRankQAScript.DeclareVictor), "Declare Victor"),
        (typeof(IgnoredTurnsDisplay), nameof(IgnoredTurnsDisplay.SetTurnsAmount), "Set Turns Amount"),
        (typeof(IgnoredTurnsDisplay), nameof(IgnoredTurnsDisplay.DisplayRemainingTurns), "Display Remaining Turns"),
        (typeof(Scroller), nameof(Scroller.ScrollTo), "Scroll To"),
        (typeof(SampleLayoutRecycler), nameof(SampleLayoutRecycler.Scroll), "Scroll"),
        (typeof(SampleLayoutRecycler), nameof(SampleLayoutRecycler.SmoothScroll), "Smooth Scroll"),
        (typeof(TextWriter), nameof(TextWriter.WriteText), "Write Text"),
        (typeof(TooltipDisplay), nameof(TooltipDisplay.OnTapDisplay), "On Tap Display"),
        // Testers see this name as it is, with its spelling mistake.
        (typeof(PlayerAvatarSet), nameof(PlayerAvatarSet.TransitionToOpponent), "Transition to Oppponent"),
        (typeof(PlayerAvatarSet), nameof(PlayerAvatarSet.TransitionToPlayer), "Transition to Player"),
    ];

    private static readonly (Type Component, string[] Fields)[] Fields =
    [
        (typeof(ConnectionManager), [nameof(ConnectionManager.GoodPing)]),
        (typeof(PointRankQAScript), [nameof(PointRankQAScript.RankAmount)]),
    ];

    /// <summary>Returns the names of a component's members that tests often change.</summary>
    public static IEnumerable<string> FieldsOf(Stagelet component) =>
        component is ITestComponent testComponent
            ? testComponent.Fields
            : Fields.Where(mark => mark.Component.IsInstanceOfType(component)).SelectMany(static mark => mark.Fields);

    /// <summary>Returns the methods of a component that testers can call.</summary>
    public static IEnumerable<ProbexMethod> MethodsOf(Stagelet component) =>
        component is ITestComponent testComponent ? testComponent.Methods : FindMethods(component);

    private static IEnumerable<ProbexMethod> FindMethods(Stagelet component)
    {
        foreach (var mark in Methods)
        {
            if (!mark.Component.IsInstanceOfType(component)) continue;
            var method = FindMethod(component.GetType(), mark.Method);
            if (method != null) yield return new ProbexMethod(mark.Name, method, component);
        }
    }

    /// <summary>Returns the method with this name. If there are several, returns the one with the fewest parameters.</summary>
    private static MethodInfo? FindMethod(Type type, string name)
    {
        var methods = type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
        return methods.Where(method => method.Name == name).MinBy(static method => method.GetParameters().Length);
    }

    /// <summary>Whether testers can enter an argument of this type.</summary>
    public static bool CanRead(Type type) => type == typeof(string) || type == typeof(int) || type == typeof(float);

    /// <summary>Parses an argument. Invalid numbers and unsupported types result in the type's default value.</summary>
    public static object? ReadArgument(Type type, string typed)
    {
        if (type == typeof(string)) return typed;
        if (type == typeof(int) && int.TryParse(typed, CultureInfo.InvariantCulture, out var whole)) return whole;
        if (type == typeof(float) && float.TryParse(typed, CultureInfo.InvariantCulture, out var number)) return number;
        return CoreU.GetDefault(type);
    }
}
