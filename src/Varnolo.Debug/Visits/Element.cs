using System.Numerics;
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Overlay;
using Varnolo.Languages;
using Varnolo.Players;
using Varnolo.Ui.Map;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Identifies an interactive element on the stage by its path in the node tree and its text, which is in English whatever the
/// game's language. Lists reuse their rows, so the path alone isn't enough.
/// </summary>
internal sealed partial record Element(string Path, string Text)
{
    private const int MaxLabels = 12, MaxExamples = 8;

    /// <summary>The name of the element's node.</summary>
    public string Name => Path.FromLast("/");

    public static Element Of(Stagenode node) => new($"{node.Scene?.Name}:{CoreU.GetScenePath(node)}", TextOf(node));

    public static Element Read(Words words) => new(words.ReadNext("The path"), words.ReadNext("The text"));

    /// <summary>Returns the node that responds to a press on this one: the node itself or one of its ancestors.</summary>
    public static Stagenode? FindPressTarget(Stagenode? hit)
    {
        for (var at = hit; at != null; at = at.Parent)
            if (at.GetAll<IPointerTarget>().Any(RespondsToPress)) return at;
        return null;
    }

    private static bool RespondsToPress(IPointerTarget target)
    {
        var canBePressed = target is IPointerDown or IPointerClick;
        return canBePressed && target is Stagelet { IsRunning: true };
    }

    /// <summary>Converts a world position to a fraction of the node's rectangle, from its lower-left corner.</summary>
    public static Vector2 ToFraction(Stagenode node, Vector2 world) => (node.ToLocal(world) - Corner(node)) / Vector2.Max(Vector2.One, node.Size);

    public static Vector2 ToWorld(Stagenode node, Vector2 place) => node.ToWorld(Corner(node) + node.Size * place);

    public IEnumerable<string> Write() => [Path, Text];

    /// <summary>Finds the element with this path and text. If rows have moved, finds the same text elsewhere in the list.</summary>
    public Stagenode? Find(Stage stage)
    {
        var sameText = FindAll(stage).Where(node => TextOf(node) == Text).ToArray();
        return sameText.FirstOrDefault(node => Of(node).Path == Path) ?? sameText.FirstOrDefault();
    }

    /// <summary>Describes what was found instead, to explain why the element is missing.</summary>
    public string DescribeWhatIsThere(Stage stage)
    {
        var samePath = FindAll(stage);
        if (samePath.Count > 0) return string.Join(" or ", samePath.Take(3).Select(static node => $"{Of(node)}"));
        var buttons = new List<Stagenode>();
        SimpleSoaker.ScanForOnScreenButtons(stage, buttons);
        if (buttons.Count == 0) return "no such element, and no buttons at all";
        var examples = buttons.Take(MaxExamples).Select(static node => $"{node.Name} \"{TextOf(node)}\"");
        return $"no such element, but these buttons: {string.Join(", ", examples)}";
    }

    public override string ToString() => Text == "" ? Path : $"\"{Text}\" at {Path}";

    /// <summary>
    /// Returns the node's text without labels that change. The text is empty for nodes that can't be clicked, that fill the screen or that have too many labels.
    /// </summary>
    private static string TextOf(Stagenode node)
    {
        var fillsScreen = node.Size.X >= Canvas.Width && node.Size.Y >= Canvas.Height;
        if (fillsScreen || node.Get<IPointerClick>() == null) return "";
        // Level nodes paint their number instead of using a label.
        var levelNode = node.GetBelow<SagaNodeGraphics>();
        if (levelNode != null) return $"{levelNode.Level}";
        var labels = node.AllBelow<Label>().Take(MaxLabels + 1);
        string[] texts = [.. labels.Select(EnglishOf).Where(static text => text.Length > 0 && IsRepeatable(text))];
        var hasTooManyLabels = texts.Length > MaxLabels;
        return hasTooManyLabels ? "" : string.Join(" | ", texts);
    }

    public static string EnglishOf(Label label)
    {
        var text = label.Phrase is CombinedText phrase ? phrase.ToEnglish() : label.Text;
        return text.Trim();
    }

    /// <summary>
    /// Whether every replay shows the same text. Not if it contains a timer, such as "02:45" or "2d 04h", or the player's ID, which is a new one if the
    /// session starts without data.
    /// </summary>
    public static bool IsRepeatable(string text)
    {
        // The player's profile doesn't exist until it has been loaded.
        var id = GameServices.Find<CharacterManager>()?.Player?.PlayerId;
        var containsId = !string.IsNullOrEmpty(id) && text.Contains(id, StringComparison.Ordinal);
        return !containsId && !Time().IsMatch(text);
    }

    private static Vector2 Corner(Stagenode node) => new(node.Rect.XMin, node.Rect.YMin);

    private List<Stagenode> FindAll(Stage stage)
    {
        var sceneName = Path.To(":");
        var nodePath = Path.From(":");
        // Ignore the suffix that distinguishes siblings with the same name, because lists reuse their rows in any order.
        string[] names = [.. nodePath.Split('/').Select(static name => name.To("|<"))];
        IEnumerable<Stagenode> nodes = stage.Scenes.Roots.Where(root => root.Scene?.Name == sceneName && root.Name == names[0]);
        foreach (var name in names.Skip(1)) nodes = nodes.SelectMany(static node => node.Children).Where(child => child.Name == name);
        return [.. nodes.Where(static node => node.ActiveInTree)];
    }

    [GeneratedRegex(@"\d:\d\d|\d+d \d\d?h")]
    private static partial Regex Time();
}
