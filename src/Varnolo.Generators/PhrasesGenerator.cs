using System.Text;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Varnolo.Generators;

/// <summary>
/// Generates the class <c>Phrases</c> from the English phrases. Each member is documented with its text and takes
/// the values for the text's placeholders.
/// </summary>
[Generator]
public sealed class PhrasesGenerator : IIncrementalGenerator
{
    private const string File = "en.txt";

    private static readonly Regex Placeholder = new(@"_\{@(?<Index>\d*)(?<Choice>\|)?");

    private static readonly DiagnosticDescriptor InvalidPhrase =
        new(
            "PHRASE1", "Invalid phrase", "'{0}' isn't a valid phrase: write a unique id such as settings.title, an equals sign and the text", "Phrases",
            DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context) =>
        context.RegisterSourceOutput(context.AdditionalTextsProvider.Where(static file => Path.GetFileName(file.Path) == File), Write);

    private static void Write(SourceProductionContext output, AdditionalText file)
    {
        var members = new StringBuilder();
        var names = new HashSet<string>();
        var lines = file.GetText(output.CancellationToken)!.Lines;
        foreach (var line in lines)
        {
            var text = line.ToString();
            if (string.IsNullOrWhiteSpace(text)) continue;
            var parts = text.Split(['='], 2);
            var id = parts[0].Trim();
            var name = GetName(parts[0]);
            if (parts.Length == 2 && id.Contains(".") && SyntaxFacts.IsValidIdentifier(name) && names.Add(name))
                members.Append(Write(id, name, parts[1].Trim()));
            else output.ReportDiagnostic(Diagnostic.Create(InvalidPhrase, Location.Create(file.Path, line.Span, lines.GetLinePositionSpan(line.Span)), text));
        }
        output.AddSource("Phrases.g.cs", $$"""
            namespace Varnolo.Languages;

            /// <summary>All texts of the game.</summary>
            public static class Phrases
            {
            {{members}}}

            """);
    }

    /// <summary>Converts an id to a member name, for example settings.title to SettingsTitle.</summary>
    private static string GetName(string id) =>
        string.Concat(id.Trim().Split('.', '-').Select(static word => word.Length == 0 ? "" : char.ToUpperInvariant(word[0]) + word.Substring(1)));

    private static string Write(string id, string name, string text)
    {
        var placeholders = Placeholder.Matches(text).Cast<Match>().ToArray();
        var count = placeholders.Select(static place => place.Groups["Index"].Value is { Length: > 0 } index ? int.Parse(index) : 1).DefaultIfEmpty().Max();
        var inputs = Enumerable.Range(1, count).ToArray();
        var list = string.Join(", ", inputs.Select(index => $"{(IsNumber(index) ? "decimal" : "CombinedText")} input{index}"));
        return $"""
                /// <summary>{text.Replace("&", "&amp;").Replace("<", "&lt;")}</summary>
                public static CombinedText {name}{(count == 0 ? "" : $"({list})")} => CombinedText.FromTable("{id}"{string.Concat(inputs.Select(static index => $", input{index}"))});

            """;

        bool IsNumber(int index) => placeholders.Any(place => place.Groups["Choice"].Success && place.Groups["Index"].Value == $"{index}");
    }
}
