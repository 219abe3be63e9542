using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Languages.Scenes;

/// <summary>Excludes its node and everything below it from translation.</summary>
internal sealed class ExcludeFromTranslation : Stagelet;

/// <summary>Notified when the system's language has been selected.</summary>
internal interface IAutoTranslateListener { void OnAutoTranslated(Language language); }

/// <summary>Replaces one text style with another for one language.</summary>
internal sealed record FontConversion(string LanguageCode, TextStyle From, TextStyle To);

/// <summary>
/// Translates a small scene whose labels contain plain strings instead of phrases. It collects the strings, replaces them with their translations, and can
/// restore the originals.
/// </summary>
internal sealed class LanguageManager : Stagelet
{
    private readonly List<(Stagelet Target, Action Undo)> _resetTranslations = [];
    private readonly List<IAutoTranslateListener> _autoTranslateListeners = [];

    public string SceneId { get; } = $"SCN_{CoreU.RandomString(10)}";

    /// <summary>Patterns for strings that aren't translated. By default, these are strings that consist only of numbers.</summary>
    public List<string> NonTranslatableRegex { get; init; } = [@"^([\d\.\$\%\(\)]+)$"];
    public PhraseSet PhraseSet { get; init; } = new();
    public PhraseSourceSet PhraseSourceSet { get; } = new();
    public List<Language> AutoTranslateLanguages { get; init; } = [];
    public List<FontConversion> FontConversions { get; init; } = [];
    public List<OverrideTranslateFields> ForceTranslateFields { get; init; } = [];
    public Language? Language { get; private set; }

    private IEnumerable<FontConversion> Conversions => FontConversions.Where(conversion => conversion.LanguageCode == Language?.LanguageCode);

    /// <summary>Returns the phrase in the selected language, or untranslated if there is no translation. Null if the phrase is unknown.</summary>
    public string? Translate(string phraseId) => Language?.GetTranslationText(phraseId) ?? GetDefaultText(phraseId);

    public TextStyle Translate(TextStyle font) => Conversions.FirstOrDefault(conversion => conversion.From == font)?.To ?? font;

    public string? GetDefaultText(string phraseId) => PhraseSet.GetText(phraseId);

    /// <summary>Translates the scene and changes the game's language as well. Null restores the scene's original texts, and sets the game to English.</summary>
    public void SetLanguage(Language? language)
    {
        if (Language == language) return;
        ResetLanguage();
        Language = language;
        Translator.SetLanguage(Locale.Find(language?.LanguageCode ?? "") ?? Locale.English);
        if (language == null) return;
        foreach (var source in PhraseSourceSet.PhraseSources)
            foreach (var path in source.PhraseSourcePaths) Apply(source.Id, path);
    }

    /// <summary>Shows a phrase in a label, with the text and style of the selected language.</summary>
    public void TranslateText(string phraseId, Label label)
    {
        if (Language == null || !IsTextTranslatable(label.Text)) return;
        // The result of one conversion can be the source of a later one.
        foreach (var conversion in Conversions)
        {
            if (conversion.From != label.Style) continue;
            var previousStyle = label.Style;
            label.Style = conversion.To;
            _resetTranslations.Add((label, () => label.Style = previousStyle));
        }
        Write(new PhraseSourcePath(label), phraseId);
    }

    /// <summary>Translates a scene whose texts were never collected. Its labels and marked fields must contain phrase IDs.</summary>
    public void TranslateByText()
    {
        if (Language == null) return;
        foreach (var label in GetTranslatableTexts().ToArray()) TranslateText(label.Text, label);
        foreach (var path in FindFields().ToArray())
        {
            var phraseId = path.GetText();
            if (phraseId != null) Write(path, phraseId);
        }
    }

    /// <summary>Selects the system's language, if it is available.</summary>
    public void TranslateToDeviceLanguage()
    {
        var code = LanguageCode.GetCode();
        if (code.Length == 0) return;
        var language = AutoTranslateLanguages.Find(candidate => candidate.LanguageCode == code);
        if (language == null) return;
        SetLanguage(language);
        TriggerAutoTranslateListeners(language);
    }

    /// <summary>Undoes all translations, newest first. The selected language stays the same.</summary>
    public void ResetLanguage()
    {
        foreach (var (target, undo) in _resetTranslations.AsEnumerable().Reverse())
        {
            if (target.IsDestroyed) Log.Info("Reset Failed: Translatable object was destroyed");
            else undo();
        }
        _resetTranslations.Clear();
    }

    public void AddAutoTranslateListener(IAutoTranslateListener listener)
    {
        if (!_autoTranslateListeners.Contains(listener)) _autoTranslateListeners.Add(listener);
    }

    public void RemoveAutoTranslateListener(IAutoTranslateListener listener) => _autoTranslateListeners.Remove(listener);

    public void TriggerAutoTranslateListeners(Language language)
    {
        foreach (var listener in _autoTranslateListeners.ToArray()) listener.OnAutoTranslated(language);
    }

    /// <summary>Returns the scene's labels that need a translation, without the excluded ones.</summary>
    public IEnumerable<Label> GetTranslatableTexts() => Node.Scene!.Roots
        .SelectMany(static root => root.AllBelow<Label>(onlyActive: false))
        .Where(static label => label.Node.GetAbove<ExcludeFromTranslation>() == null)
        .Where(label => IsTextTranslatable(label.Text));

    /// <summary>
    /// Collects all text in the scene. Identical strings share one phrase, which keeps its ID when its wording changes.
    /// </summary>
    public void CollectTranslationTargets()
    {
        var sources = PhraseSourceSet.PhraseSources;
        if (sources.Exists(static source => source.PhraseSourcePaths.Exists(static path => path.TargetObject.IsDestroyed)))
            Log.Error("A tracked phrase provider has been deleted or reference has been broken. A clean is required");
        var sourcesByText = sources
            .Where(static source => !string.IsNullOrEmpty(source.GetText()))
            .ToDictionary(static source => source.GetText()!);
        PhraseSourcePath[] paths = [.. FindFields(), .. GetTranslatableTexts().Select(static label => new PhraseSourcePath(label))];
        foreach (var path in paths)
        {
            var text = path.GetText();
            if (string.IsNullOrEmpty(text)) continue;
            if (sourcesByText.TryGetValue(text, out var knownSource))
            {
                knownSource.Add(path);
                continue;
            }
            var newSource = new PhraseSource(path);
            sourcesByText.Add(text, newSource);
            sources.Add(newSource);
        }
        sources.RemoveAll(source => !IsTextTranslatable(source.GetText() ?? ""));
        PhraseSet.AddPhrases(sources.Select(source => new Phrase
        {
            Id = source.Id,
            Text = source.GetText(),
            SceneIds = [SceneId],
            SceneName = Node.Scene!.Name,
        }));
    }

    /// <summary>Removes texts whose phrases no longer exist.</summary>
    public void SyncListWithPhraseSet() => PhraseSourceSet.PhraseSources.RemoveAll(source => PhraseSet.Phrases.TrueForAll(phrase => phrase.Id != source.Id));

    public void CleanMissingTargets() => PhraseSourceSet.CleanPaths();

    /// <summary>Logs the number of components in the loaded scenes, for testers. It returns nothing.</summary>
    public void GetAllStagemolds() => Log.Info($"{Stage.Scenes.Roots.Sum(static root => root.AllBelow<Stagelet>(onlyActive: false).Count())}");

    /// <summary>Returns an empty translation for each phrase, as a template for a new language.</summary>
    public List<Translation> GetRawTranslations() => PhraseSet.GetIds().ConvertAll(static id => new Translation(id, ""));

    protected override void OnDestroy() => ResetLanguage();

    private IEnumerable<PhraseSourcePath> FindFields() => Node.Scene!.Roots
        .SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false))
        .Where(static component => component is not (Label or LanguageManager))
        .SelectMany(component => PhraseSourcePath.Find(component, ForceTranslateFields));

    private bool IsTextTranslatable(string text) => NonTranslatableRegex.TrueForAll(pattern => !Regex.IsMatch(text, pattern));

    private void Apply(string id, PhraseSourcePath path)
    {
        if (path.TargetObject.IsDestroyed)
        {
            Log.Error($"Received a null target object for id: {id}");
            return;
        }
        if (path.TargetObject is Label label) TranslateText(id, label);
        else Write(path, id);
    }

    private void Write(PhraseSourcePath path, string phraseId)
    {
        var undo = path.Write(Translate(phraseId));
        _resetTranslations.Add((path.TargetObject, undo));
    }
}

internal static class SceneFonts
{
    extension(Translator)
    {
        /// <summary>Returns the text style that replaces this one in the scene's language, or the same style if none does.</summary>
        public static TextStyle Translate(TextStyle font) => Stage.Current.Scenes.FindFirst<LanguageManager>()?.Translate(font) ?? font;
    }
}
