using Stagix;

namespace Varnolo.Languages;

/// <summary>A long text with a file of its own for each language: Legal/Terms, and Legal/Terms.pl in Polish.</summary>
public sealed class LegalText(string path) : IPhrase
{
    public string Say() => (Stage.Current.Resources.Text($"{path}.{Translator.Locale.Code}") ?? Stage.Current.Resources.Text(path))?.Trim() ?? "";
}
