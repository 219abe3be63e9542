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
internal sealed partial class LanguageManager : Stagelet
{
    private readonly List<(Stagelet Target, Action Undo)> _resetTranslations = [];
    private readonly List<IAutoTranslateListener> _autoTranslateListeners = [];

    /// <summary>Identifies this scene in the phrases that were collected from it. A random ID is unique, unlike the scene's name.</summary>
    public string SceneId { get; } = $"SCN_{CoreU.RandomString(10)}";

    /// <summary>Patterns for strings that aren't translated. By default, these are strings that consist only of numbers.</summary>
    public List<string> NonTranslatableRegex { get; init; } = [@"^([\d\.\$\%\(\)]+)$"];

    /// <summary>The phrases to translate: each has an ID and the original text.</summary>
    public PhraseSet PhraseSet { get; init; } = new();

    /// <summary>Where the phrases appear in this scene. A source has the ID of a phrase, and the paths of all places that show it.</summary>
    public PhraseSourceSet PhraseSourceSet { get; } = new();

    /// <summary>The languages that can be selected automatically.</summary>
    public List<Language> AutoTranslateLanguages { get; init; } = [];
    public List<FontConversion> FontConversions { get; init; } = [];

    /// <summary>Properties to translate although they have no <see cref="TranslateFieldAttribute"/>.</summary>
    public List<OverrideTranslateFields> ForceTranslateFields { get; init; } = [];

    /// <summary>The language with the translations of this scene, or null while it shows the original texts.</summary>
    public Language? Language { get; private set; }

    private IEnumerable<FontConversion> Conversions => FontConversions.Where(conversion => conversion.LanguageCode == Language?.LanguageCode);

    /// <summary>Returns the phrase in the selected language, or untranslated if there is no translation. Null if the phrase is unknown.</summary>
    public string? Translate(string phraseId) => Language?.GetTranslationText(phraseId) ?? GetDefaultText(phraseId);

    /// <summary>Returns the style that directly replaces this one in the selected language. Doesn't replace the result again, unlike for labels.</summary>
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
        {
            foreach (var place in source.PhraseSourcePaths)
            {
                if (place.TargetObject.IsDestroyed) Log.Error($"Received a null target object for id: {source.Id}");
                else ShowPhrase(source.Id, place);
            }
        }
    }

    /// <summary>Shows a phrase in a label, with the text and style of the selected language.</summary>
    public void TranslateText(string phraseId, Label label) => ShowPhrase(phraseId, new PhraseSourcePath(label));

    /// <summary>Translates a scene whose texts were never collected. Its labels and marked fields must contain phrase IDs.</summary>
    public void TranslateByText()
    {
        if (Language == null) return;
        foreach (var label in GetTranslatableTexts().ToArray()) TranslateText(label.Text, label);
        foreach (var field in FindFields().ToArray())
        {
            var phraseId = field.GetText();
            if (phraseId != null) ShowPhrase(phraseId, field);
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

    protected override void OnDestroy() => ResetLanguage();

    private IEnumerable<PhraseSourcePath> FindFields() => Node.Scene!.Roots
        .SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false))
        .Where(static component => component is not (Label or LanguageManager))
        .SelectMany(component => PhraseSourcePath.Find(component, ForceTranslateFields));

    private bool IsTextTranslatable(string text) => NonTranslatableRegex.TrueForAll(pattern => !Regex.IsMatch(text, pattern));

    private void ShowPhrase(string phraseId, PhraseSourcePath place)
    {
        if (place.TargetObject is Label label)
        {
            if (Language == null || !IsTextTranslatable(label.Text)) return;
            ConvertStyle(label);
        }
        var undo = place.Write(Translate(phraseId));
        _resetTranslations.Add((place.TargetObject, undo));
    }

    private void ConvertStyle(Label label)
    {
        var originalStyle = label.Style;
        var style = originalStyle;
        // One conversion after the other, so that a later one can replace the result of an earlier one.
        foreach (var conversion in Conversions)
            if (conversion.From == style) style = conversion.To;
        if (style == originalStyle) return;
        label.Style = style;
        _resetTranslations.Add((label, () => label.Style = originalStyle));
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
