using Stagix;

namespace Varnolo.Languages;

/// <summary>A long text with a separate file for each language: Legal/Terms, and Legal/Terms.pl for Polish.</summary>
public sealed class LegalText(string path) : IPhrase
{
    public string GetText() => (Stage.Current.Resources.Text($"{path}.{Translator.Locale.Code}") ?? Stage.Current.Resources.Text(path))?.Trim() ?? "";
}
