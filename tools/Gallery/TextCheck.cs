using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Languages;

namespace Gallery;

/// <summary>Finds texts that can't be translated, have too little room, or overlap.</summary>
static partial class TextCheck
{
    private const float MinFontScale = .7f;

    /// <summary>
    /// Texts that are the same in all languages: the game's name, paths, email addresses,
    /// prices as the store writes them, and the letters of a room code.
    /// </summary>
    [GeneratedRegex(@"^(VARNOLO|/\S+|\S+@\S+|[A-Z]{3}\s?[\d.,]+|[A-Z\d])$")]
    private static partial Regex SameInAllLanguages { get; }

    /// <summary>The names of players and bots, including the players in the gallery's samples.</summary>
    private static readonly HashSet<string> Names =
    [
        .. Regex.Matches(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Resources", "Data", "BotNames.json")), "\"([^\"]+)\"")
            .Select(static name => name.Groups[1].Value),
        "Mila", "Luca",
    ];

    public static IEnumerable<string> Find(Entry entry)
    {
        using var host = entry.Open();
        Stagenode[] roots = [.. host.Stage.Scenes.All.SelectMany(static scene => scene.Roots), .. host.Stage.Scenes.Persistent.Roots];
        foreach (var (text, problem) in TextOverlap.Find(roots)) yield return Report(entry, problem, text);
        foreach (var label in roots.SelectMany(static root => root.AllBelow<Label>()))
        {
            if (!label.Node.ActiveInTree || !label.Enabled || label.Text.Length == 0) continue;
            var fit = label.GetFitResult();
            var problems = new List<string>();
            if (ShouldBePhrase(label)) problems.Add("not a phrase");
            if (fit.IsCut) problems.Add("cut");
            if (fit.Overflows) problems.Add("outside its node");
            if (fit.Scale < MinFontScale) problems.Add($"{fit.Scale:P0}");
            if (problems.Count > 0) yield return Report(entry, string.Join(", ", problems), label);
        }
    }

    private static bool ShouldBePhrase(Label label) => label.Phrase is CombinedText { IsPhrase: false }
        && !SameInAllLanguages.IsMatch(label.Text)
        && !Names.Contains(label.Text.TrimEnd([.. "0123456789"]))
        && !Locale.All.Any(locale => locale.NativeName == label.Text);

    private static string Report(Entry entry, string problem, Label label) => $"{entry.Name,-16} {problem,-28} {Describe(label)}";

    private static string Describe(Label label) => $"{label.Text.ReplaceLineEndings(" / ")}  [{GetPath(label.Node)}]";

    private static string GetPath(Stagenode node) => node.Parent is { } parent && parent.Parent != null ? $"{parent.Name}/{node.Name}" : node.Name;
}
