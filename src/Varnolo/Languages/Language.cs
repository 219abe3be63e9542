namespace Varnolo.Languages;

/// <summary>The text of a phrase in one language.</summary>
public sealed record Translation(string PhraseId, string Text);

/// <summary>The game's texts in one language, by phrase id.</summary>
public sealed class Language
{
    private readonly Dictionary<string, string> _generatedTexts = [];
    private Dictionary<string, string>? _translationLookup;

    public string LanguageName { get; init; } = "";
    public string LanguageCode { get; init; } = "";
    public List<Translation> Translations { get; init; } = [];

    /// <summary>Generates the text of a phrase in a made-up language. Called when the phrase is first requested.</summary>
    internal Func<string, string>? GenerateText { get; init; }

    /// <summary>Returns the text of a phrase in this language, or null if it has none.</summary>
    public string? GetTranslationText(string phraseId)
    {
        _translationLookup ??= Translations.ToDictionary(static translation => translation.PhraseId, static translation => translation.Text);
        if (string.IsNullOrWhiteSpace(phraseId) || !_translationLookup.TryGetValue(phraseId, out var text)) return null;
        if (GenerateText == null) return text;
        if (!_generatedTexts.TryGetValue(phraseId, out var generated))
        {
            generated = GenerateText(text);
            _generatedTexts[phraseId] = generated;
        }
        return generated;
    }

    internal static string GetFileName(Locale locale) => $"{locale.Code}.txt";

    /// <summary>Reads the file that ships with the game. Each line contains a phrase: its id, an equals sign and its text.</summary>
    internal static Language Read(Locale locale, string folder)
    {
        // The texts of the test language are generated from the English ones.
        var isTest = locale == Locale.Test;
        var path = Path.Combine(folder, GetFileName(isTest ? Locale.English : locale));
        var language = new Language { LanguageName = locale.Name, LanguageCode = locale.Code, GenerateText = isTest ? TestWords.Write : null };
        if (!File.Exists(path)) return language;
        foreach (var line in File.ReadLines(path))
        {
            var separator = line.IndexOf('=');
            if (separator <= 0) continue;
            var phraseId = line[..separator].TrimEnd();
            var text = line[(separator + 1)..].Trim().Replace("\\n", "\n", StringComparison.Ordinal);
            language.Translations.Add(new Translation(phraseId, text));
        }
        return language;
    }
}
