using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Languages;

namespace Gallery;

/// <summary>Finds texts that aren't phrases, have too little room, or overlap.</summary>
static partial class TextCheck
{
    private const float SmallestShare = .7f;

    /// <summary>
    /// Texts that are the same in all languages: the game's name, prices as
    /// the store writes them, addresses, and the letters of a room code.
    /// </summary>
    [GeneratedRegex(@"^(VARNOLO|/\S+|\S+@\S+|[A-Z]{3}\s?[\d.,]+|[A-Z\d])$")]
    private static partial Regex Everywhere { get; }

    /// <summary>The names of players and bots, including the players in the gallery's samples.</summary>
    private static readonly HashSet<string> Names = [.. Regex.Matches(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Resources", "Data", "BotNames.json")), "\"([^\"]+)\"").Select(static name => name.Groups[1].Value), "Mila", "Luca"];

    public static IEnumerable<string> Find(Entry entry)
    {
        using var host = entry.Open();
        Stagenode[] roots = [.. host.Stage.Scenes.All.SelectMany(static scene => scene.Roots), .. host.Stage.Scenes.Persistent.Roots];
        foreach (var (text, problem) in TextOverlap.Find(roots)) yield return Report(entry, problem, text);
        foreach (var label in roots.SelectMany(static root => root.AllBelow<Label>()))
        {
            if (!label.Node.ActiveInTree || !label.Enabled || label.Text.Length == 0) continue;
            var fit = label.GetFitResult();
            string[] problems =
            [
                .. label.Phrase is CombinedText { IsPhrase: false } && !Everywhere.IsMatch(label.Text) && !Names.Contains(label.Text.TrimEnd([.. "0123456789"])) && !Locale.All.Any(locale => locale.OwnName == label.Text) ? ["not a phrase"] : (string[])[],
                .. fit.IsCut ? ["cut"] : (string[])[],
                .. fit.Overflows ? ["outside its node"] : (string[])[],
                .. fit.Share < SmallestShare ? [$"{fit.Share:P0}"] : (string[])[],
            ];
            if (problems.Length > 0) yield return Report(entry, string.Join(", ", problems), label);
        }
    }

    private static string Report(Entry entry, string problem, Label label) => $"{entry.Name,-16} {problem,-28} {Describe(label)}";

    private static string Describe(Label label) => $"{label.Text.ReplaceLineEndings(" / ")}  [{PlaceOf(label.Node)}]";

    private static string PlaceOf(Stagenode node) => node.Parent is { } parent && parent.Parent != null ? $"{parent.Name}/{node.Name}" : node.Name;
}
