using Stagix;

namespace Varnolo.Languages;

/// <summary>A long text with a separate file for each language: Legal/Terms, and Legal/Terms.pl for Polish.</summary>
public sealed class LegalText(string path) : IPhrase
{
    public string GetText()
    {
        var resources = Stage.Current.Resources;
        var text = resources.Text($"{path}.{Translator.Locale.Code}") ?? resources.Text(path);
        return text?.Trim() ?? "";
    }
}
