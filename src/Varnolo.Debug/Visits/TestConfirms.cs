using System.Globalization;
using System.Numerics;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Values;
using Varnolo.Match.Engine;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Debug.Visits;

/// <summary>Thrown when a check finds something different from the recording.</summary>
internal sealed class TestFailure(string message) : Exception(message);

/// <summary>A check of the game's state at one point of a session. If it fails, the message describes the difference.</summary>
internal abstract class TestConfirm : TestPortion, IGUIDrawer
{
    public virtual float GUITime => .5f;

    /// <summary>The name in the list from which testers choose checks.</summary>
    public abstract string ConfirmDisplayName { get; }

    public void DrawGUI(DrawList list, float progress) =>
        list.Sprite(ProbexResources.ConfirmTexture, Stage.Current.View.Visible, Color.White with { A = ProbexResources.ConfirmAlpha(progress) });

    public override void Execute()
    {
        AutomatedTestManager.Instance?.AddGUIDrawer(this);
        OnConfirm();
    }

    /// <summary>Throws a <see cref="TestFailure"/> if the state differs from the recording.</summary>
    public abstract void OnConfirm();

    internal sealed override Difference? FindObstacle(Stage stage)
    {
        try
        {
            OnConfirm();
            return null;
        }
        catch (Exception failure) when (failure is TestFailure or InvalidOperationException)
        {
            return new($"{ConfirmDisplayName}: {Write()}", failure.Message);
        }
    }
}

/// <summary>Marks the end of the session. Like every step, it compares the screen and the board, and checks nothing else.</summary>
internal sealed class EndConfirm : TestConfirm
{
    public override string ConfirmDisplayName => "End";

    public override void OnConfirm() { }

    internal override string Write() => "end";
}

/// <summary>Checks the text of a label. It is compared in English, whatever the game's language.</summary>
internal sealed class TextTestConfirm(SceneObject text, string value) : TestConfirm
{
    public override string ConfirmDisplayName => "Text";

    /// <summary>Returns a check for every label that has text at the moment, except those that change in every replay.</summary>
    public static IEnumerable<TextTestConfirm> OnRecord(Stage stage) =>
        from label in stage.Scenes.All.SelectMany(static scene => scene.Roots).SelectMany(static root => root.AllBelow<Label>())
        let englishText = Element.EnglishOf(label)
        where englishText != "" && Element.IsRepeatable(englishText)
        select new TextTestConfirm(SceneObject.Create(label), englishText);

    public override void OnConfirm()
    {
        var label = text.Get() as Label ?? throw new TestFailure($"Unable to retrieve serialized item Text {text.ScenePath}");
        var current = Element.EnglishOf(label);
        if (current != value) throw new TestFailure($"Text {text.ScenePath} has value {current} while recorded value is {value}");
    }

    internal static TextTestConfirm Read(Words words) => new(SceneObject.Parse(words.ReadNext("The label")), words.ReadNext("The text"));

    internal override string Write() => Words.Join(["text", $"{text}", value]);
}

/// <summary>Checks the value at the end of a path of public members, including its type, for example "Int32-12".</summary>
internal sealed class ValueTestConfirm(SceneObject objectReference, string propertyPath, string propertyValue) : TestConfirm
{
    public override string ConfirmDisplayName => "Value Confirmation";

    public static ValueTestConfirm OnRecord(SceneObject objectReference, string propertyPath) =>
        new(objectReference, propertyPath, Describe(GetValue(objectReference, propertyPath)));

    public override void OnConfirm()
    {
        var current = GetValue(objectReference, propertyPath);
        if (Describe(current) != propertyValue)
            throw new TestFailure($"Expected Value {propertyValue} is not the same as the Current Value {Describe(current)}");
    }

    internal static ValueTestConfirm Read(Words words) =>
        new(SceneObject.Parse(words.ReadNext("The object")), words.ReadNext("The path"), words.ReadNext("The value"));

    internal override string Write() => Words.Join(["value", $"{objectReference}", propertyPath, propertyValue]);

    private static object GetValue(SceneObject target, string path) =>
        CoreU.Field.GetFieldContentViaPath(target.Get(), path) ?? throw new TestFailure($"{target.ScenePath} has no value at {path}");

    private static string Describe(object value)
    {
        var text = value as string ?? JsonConvert.SerializeObject(value);
        return $"{value.GetType().Name}-{text}";
    }
}

/// <summary>Checks which pages and views are open.</summary>
internal sealed class PageTestConfirm(string[] activePages) : TestConfirm
{
    public override string ConfirmDisplayName => "Pages";

    public static PageTestConfirm OnRecord() => new(GetActivePages());

    /// <summary>Returns the current menu, popup and side menu, and every open page that isn't the default page of its book.</summary>
    public static string[] GetActivePages()
    {
        var screens = GameServices.Find<UIService>();
        var active = new List<string>();
        Enum?[] views = [screens?.CurrentMenu, screens?.CurrentPopup, screens?.CurrentLeftSideMenu];
        foreach (var view in views)
        {
            // Each of these enums has a value for "none", which is 0.
            var isOpen = view != null && Convert.ToInt32(view) != 0;
            if (isOpen) active.Add($"{view!.GetType().Name}.{view}");
        }
        foreach (var page in Stage.Current.Scenes.Roots.SelectMany(static root => root.AllBelow<Page>()))
            if (page.Book?.DefaultPage != page) active.Add(CoreU.GetScenePath(page));
        return [.. active];
    }

    public override void OnConfirm()
    {
        var current = GetActivePages();
        string[] unexpected = [.. current.Except(activePages)];
        if (unexpected.Length > 0) throw new TestFailure($"Test Confirm Failed: Pages {string.Join(", ", unexpected)} are not supposed to be active.");
        string[] missing = [.. activePages.Except(current)];
        if (missing.Length > 0) throw new TestFailure($"Test Confirm Failed: Pages {string.Join(", ", missing)} are supposed to be active.");
    }

    internal static PageTestConfirm Read(Words words) => new([.. words.ReadAll()]);

    internal override string Write() => Words.Join(["pages", .. activePages]);
}

/// <summary>Checks the elements at one position of the window, which is given as fractions of its width and height.</summary>
internal sealed class UITestConfirm(Vector2 position, string[] targets) : TestConfirm
{
    public override string ConfirmDisplayName => "UI Element Confirm";

    /// <summary>The elements that must be at the position, from front to back.</summary>
    public IReadOnlyList<string> Targets => targets;

    public static UITestConfirm OnRecord(Stage stage, Vector2 world)
    {
        var pixel = stage.View.ToPixel(world);
        return new(pixel / new Vector2(stage.View.PixelWidth, stage.View.PixelHeight), Find(stage, world));
    }

    public override void OnConfirm()
    {
        var stage = Stage.Current;
        // A position written by hand can also be in pixels.
        var isInPixels = position.X > 1 || position.Y > 1;
        var pixel = isInPixels ? position : position * new Vector2(stage.View.PixelWidth, stage.View.PixelHeight);
        var found = Find(stage, stage.View.ToWorld(pixel));
        string[] untracked = [.. found.Except(targets)];
        if (untracked.Length > 0)
            throw new TestFailure(Describe($"Found {untracked.Length} untracked objects at ({pixel.X:F2}, {pixel.Y:F2})", untracked, found));
        string[] missing = [.. targets.Except(found)];
        if (missing.Length > 0)
            throw new TestFailure(Describe($"Unable to find {missing.Length} tracked objects at ({pixel.X:F2}, {pixel.Y:F2})", missing, found));
    }

    internal static UITestConfirm Read(Words words) => new(words.ReadPlace("The position"), [.. words.ReadAll()]);

    internal override string Write() => Words.Join(["elements", .. Words.FormatPlace(position), .. targets]);

    private static string[] Find(Stage stage, Vector2 world) =>
        [.. stage.Input.FindNodes(world).Select(static node => $"{SceneObject.Create(node)}").Distinct()];

    private string Describe(string summary, string[] differences, string[] found) =>
        $"{summary}:\n[{string.Join(",", differences)}]\nFound:\n[{string.Join(",\n", found)}]\nTargets:\n[{string.Join(",\n", targets)}]";
}

/// <summary>Checks the stones in all slots of the current board.</summary>
internal sealed class BoardTestConfirm(int[] slotValues) : TestConfirm
{
    public override string ConfirmDisplayName => "Board";

    public static BoardTestConfirm OnRecord() => new(GetCurrentStones());

    public override void OnConfirm()
    {
        var current = GetCurrentStones();
        if (current.SequenceEqual(slotValues)) return;
        throw new TestFailure($"Current Board State {current.PrintVal()} is not the same as Recorded Board State {slotValues.PrintVal()}");
    }

    internal static BoardTestConfirm Read(Words words) => new([.. words.ReadAll().Select(static word => int.Parse(word, CultureInfo.InvariantCulture))]);

    internal override string Write() => Words.Join(["stones", .. slotValues.Select(static value => $"{value}")]);

    private static int[] GetCurrentStones() => ScreenState.Stones ?? throw new TestFailure("No match is in progress");
}
