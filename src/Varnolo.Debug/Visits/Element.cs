using System.Numerics;
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Diagnostics;
using Varnolo.Languages;
using Varnolo.Ui.Map;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Something on the stage that answers, as a visit names it: by its way through the tree and by what it says, in
/// English whatever the game speaks. Lists use their rows again, so the way alone doesn't tell which one was meant.
/// </summary>
internal sealed partial record Element(string Path, string Says)
{
    private const int MostLabels = 12;

    public static Element Of(Stagenode node) => new($"{node.Scene?.Name}:{CoreU.GetScenePath(node)}", TextOf(node));

    public static Element Read(Words words) => new(words.Next("The place in the tree"), words.Next("What it says"));

    /// <summary>Who would answer a press of this node: itself or one above it.</summary>
    public static Stagenode? PressedBy(Stagenode? hit)
    {
        for (var at = hit; at != null; at = at.Parent)
            if (at.GetAll<IPointerTarget>().Any(static target => target is IPointerDown or IPointerClick && target is Stagelet { IsRunning: true })) return at;
        return null;
    }

    /// <summary>A place in the world as a share of the node's rectangle, from its lower left corner.</summary>
    public static Vector2 PlaceOn(Stagenode node, Vector2 world) => (node.ToLocal(world) - Corner(node)) / Vector2.Max(Vector2.One, node.Size);

    public static Vector2 PointOn(Stagenode node, Vector2 place) => node.ToWorld(Corner(node) + node.Size * place);

    public IEnumerable<string> Write() => [Path, Says];

    /// <summary>The same way and the same words; with rows that move up, the same words somewhere in the list.</summary>
    public Stagenode? Find(Stage stage)
    {
        var all = FindAll(stage);
        return all.FirstOrDefault(node => TextOf(node) == Says && Of(node).Path == Path) ?? all.FirstOrDefault(node => TextOf(node) == Says);
    }

    /// <summary>What stands in its place, for whoever wonders why it isn't there.</summary>
    public string DescribeWhatIsThere(Stage stage)
    {
        if (FindAll(stage) is [.. var others] && others.Count > 0) return string.Join(" or ", others.Take(3).Select(static node => $"{Of(node)}"));
        var buttons = new List<Stagenode>();
        SimpleSoaker.ScanForOnScreenButtons(stage, buttons);
        return $"nothing of that name, but {(buttons.Count == 0 ? "no button at all" : string.Join(", ", buttons.Take(8).Select(static node => $"{node.Name} \"{TextOf(node)}\"")))}";
    }

    public override string ToString() => Says == "" ? Path : $"\"{Says}\" at {Path}";

    /// <summary>What can be read on a node, without what counts time. What fills the screen says nothing: on it things come and go.</summary>
    private static string TextOf(Stagenode node)
    {
        if (node.Get<IPointerClick>() == null || node.Size.X >= Canvas.Width && node.Size.Y >= Canvas.Height) return "";
        // Their numbers are painted.
        if (node.GetBelow<SagaNodeGraphics>() is { } stone) return $"{stone.Level}";
        string[] texts = [.. node.AllBelow<Label>().Take(MostLabels + 1).Select(EnglishOf).Where(static text => text.Length > 0 && !Time().IsMatch(text))];
        return texts.Length > MostLabels ? "" : string.Join(" | ", texts);
    }

    public static string EnglishOf(Label label) => (label.Says is CombinedText phrase ? phrase.ToEnglish() : label.Text).Trim();

    /// <summary>Whether a text counts time: 02:45, 2d 04h.</summary>
    public static bool CountsTime(string text) => Time().IsMatch(text);

    private static Vector2 Corner(Stagenode node) => new(node.Rect.XMin, node.Rect.YMin);

    private List<Stagenode> FindAll(Stage stage)
    {
        var scene = Path.To(":");
        var way = Path.From(":");
        string[] names = [.. way.Split('/').Select(static name => name.To("|<"))];
        IEnumerable<Stagenode> at = stage.Scenes.Roots.Where(root => root.Scene?.Name == scene && root.Name == names[0]);
        foreach (var name in names.Skip(1)) at = at.SelectMany(static node => node.Children).Where(child => child.Name == name);
        return [.. at.Where(static node => node.ActiveInTree)];
    }

    [GeneratedRegex(@"\d:\d\d|\d+d \d\d?h")]
    private static partial Regex Time();
}
