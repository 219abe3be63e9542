using System.Text;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Varnolo.Generators;

/// <summary>
/// Generates the class <c>Phrases</c> from the English phrases. Each member is documented with its text and takes
/// the inputs that the text needs.
/// </summary>
[Generator]
public sealed class PhrasesGenerator : IIncrementalGenerator
{
    private const string File = "en.txt";

    private static readonly Regex Placeholder = new(@"_\{@(?<Index>\d*)(?<Choice>\|)?");

    private static readonly DiagnosticDescriptor NoPhrase =
        new(
            "PHRASE1", "No phrase", "'{0}' is no phrase: it takes an id like settings.title, an equals sign and a text, and each id once", "Phrases",
            DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context) =>
        context.RegisterSourceOutput(context.AdditionalTextsProvider.Where(static file => Path.GetFileName(file.Path) == File), Write);

    private static void Write(SourceProductionContext output, AdditionalText file)
    {
        var members = new StringBuilder();
        var known = new HashSet<string>();
        var lines = file.GetText(output.CancellationToken)!.Lines;
        foreach (var line in lines)
        {
            var written = line.ToString();
            if (string.IsNullOrWhiteSpace(written)) continue;
            var parts = written.Split(['='], 2);
            var id = parts[0].Trim();
            var name = GetName(parts[0]);
            if (parts.Length == 2 && id.Contains(".") && SyntaxFacts.IsValidIdentifier(name) && known.Add(name))
                members.Append(Write(id, name, parts[1].Trim()));
            else output.ReportDiagnostic(Diagnostic.Create(NoPhrase, Location.Create(file.Path, line.Span, lines.GetLinePositionSpan(line.Span)), written));
        }
        output.AddSource("Phrases.g.cs", $$"""
            namespace Varnolo.Languages;

            /// <summary>All that the game says.</summary>
            public static class Phrases
            {
            {{members}}}

            """);
    }

    /// <summary>settings.title becomes SettingsTitle.</summary>
    private static string GetName(string id) =>
        string.Concat(id.Trim().Split('.', '-').Select(static word => word.Length == 0 ? "" : char.ToUpperInvariant(word[0]) + word.Substring(1)));

    private static string Write(string id, string name, string text)
    {
        var places = Placeholder.Matches(text).Cast<Match>().ToArray();
        var count = places.Select(static place => place.Groups["Index"].Value is { Length: > 0 } index ? int.Parse(index) : 1).DefaultIfEmpty().Max();
        var inputs = Enumerable.Range(1, count).ToArray();
        var list = string.Join(", ", inputs.Select(index => $"{(IsNumber(index) ? "decimal" : "CombinedText")} input{index}"));
        return $"""
                /// <summary>{text.Replace("&", "&amp;").Replace("<", "&lt;")}</summary>
                public static CombinedText {name}{(count == 0 ? "" : $"({list})")} => CombinedText.FromTable("{id}"{string.Concat(inputs.Select(static index => $", input{index}"))});

            """;

        bool IsNumber(int index) => places.Any(place => place.Groups["Choice"].Success && place.Groups["Index"].Value == $"{index}");
    }
}
