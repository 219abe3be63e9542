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

    /// <summary>The beginning of a place for a value, such as _{@1}_, or for a text that the value chooses, such as _{@1|star|stars}_.</summary>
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
            var name = GetName(id);
            var isValid = parts.Length == 2 && id.Contains(".") && SyntaxFacts.IsValidIdentifier(name);
            if (isValid && names.Add(name)) members.Append(WriteMember(id, name, parts[1].Trim()));
            else
            {
                var location = Location.Create(file.Path, line.Span, lines.GetLinePositionSpan(line.Span));
                output.ReportDiagnostic(Diagnostic.Create(InvalidPhrase, location, text));
            }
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
        string.Concat(id.Split('.', '-').Select(static word => word.Length == 0 ? "" : char.ToUpperInvariant(word[0]) + word.Substring(1)));

    /// <summary>Writes a property for a phrase without placeholders, or a method with a parameter for each value.</summary>
    private static string WriteMember(string id, string name, string text)
    {
        var placeholders = Placeholder.Matches(text).Cast<Match>().ToArray();
        var indices = Enumerable.Range(1, placeholders.Select(GetIndex).DefaultIfEmpty().Max()).ToArray();
        var parameters = string.Join(", ", indices.Select(index => $"{GetParameterType(index)} input{index}"));
        var parameterList = indices.Length == 0 ? "" : $"({parameters})";
        var arguments = string.Concat(indices.Select(static index => $", input{index}"));
        return $"""
                /// <summary>{text.Replace("&", "&amp;").Replace("<", "&lt;")}</summary>
                public static CombinedText {name}{parameterList} => CombinedText.FromTable("{id}"{arguments});

            """;

        // Only a number can choose between texts.
        string GetParameterType(int index)
        {
            var isNumber = placeholders.Any(place => place.Groups["Choice"].Success && place.Groups["Index"].Value == $"{index}");
            return isNumber ? "decimal" : "CombinedText";
        }
    }

    /// <summary>Returns the number of the value that belongs in a placeholder. Without a number, it is the first one.</summary>
    private static int GetIndex(Match placeholder)
    {
        var index = placeholder.Groups["Index"].Value;
        return index == "" ? 1 : int.Parse(index);
    }
}
