using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Languages.Scenes;

/// <summary>Keeps its node and all below it as they are.</summary>
internal sealed class ExcludeFromTranslation : Stagelet;

/// <summary>Told when the system's language has been chosen.</summary>
internal interface IAutoTranslateListener { void OnAutoTranslated(Language language); }

/// <summary>Another look for texts of one look, where a language needs it.</summary>
internal sealed record FontConversion(string LanguageCode, TextStyle From, TextStyle To);

/// <summary>
/// Translates a small scene whose texts were written without phrases: it collects them, puts those of a language in
/// their places, and brings the old ones back.
/// </summary>
internal sealed class LanguageManager : Stagelet
{
    private readonly List<(Stagelet Target, Action Undo)> _resetTranslations = [];
    private readonly List<IAutoTranslateListener> _autoTranslateListeners = [];

    public string SceneId { get; } = $"SCN_{CoreU.RandomString(10)}";

    /// <summary>What matches one of these stays as it is: at first all that is only numbers.</summary>
    public List<string> NonTranslatableRegex { get; init; } = [@"^([\d\.\$\%\(\)]+)$"];
    public PhraseSet PhraseSet { get; init; } = new();
    public PhraseSourceSet PhraseSourceSet { get; } = new();
    public List<Language> AutoTranslateLanguages { get; init; } = [];
    public List<FontConversion> FontConversions { get; init; } = [];
    public List<OverrideTranslateFields> ForceTranslateFields { get; init; } = [];
    public Language? Language { get; private set; }

    private IEnumerable<FontConversion> Conversions => FontConversions.Where(conversion => conversion.LanguageCode == Language?.LanguageCode);

    /// <summary>In the chosen language, else as the scene says it; null when neither knows it.</summary>
    public string? Translate(string phraseId) => Language?.GetTranslationText(phraseId) ?? GetDefaultText(phraseId);

    public TextStyle Translate(TextStyle font) => Conversions.FirstOrDefault(conversion => conversion.From == font)?.To ?? font;

    public string? GetDefaultText(string phraseId) => PhraseSet.GetText(phraseId);

    /// <summary>Null brings back what the scene said. The game itself speaks the language, too.</summary>
    public void SetLanguage(Language? language)
    {
        if (Language == language) return;
        ResetLanguage();
        Language = language;
        Translator.Speak(Locale.Find(language?.LanguageCode ?? "") ?? Locale.English);
        if (language == null) return;
        foreach (var source in PhraseSourceSet.PhraseSources)
            foreach (var path in source.PhraseSourcePaths) Apply(source.Id, path);
    }

    /// <summary>Says a phrase in a label, in the words and the look of the chosen language.</summary>
    public void TranslateText(string phraseId, Label label)
    {
        if (Language == null || !IsTextTranslatable(label.Text)) return;
        foreach (var conversion in Conversions)
        {
            if (conversion.From != label.Style) continue;
            var before = label.Style;
            label.Style = conversion.To;
            _resetTranslations.Add((label, () => label.Style = before));
        }
        Write(new(label), phraseId);
    }

    /// <summary>For scenes that were never collected: what their labels and marked fields say are the phrases' ids.</summary>
    public void TranslateByText()
    {
        if (Language == null) return;
        foreach (var label in GetTranslatableTexts().ToArray()) TranslateText(label.Text, label);
        foreach (var path in FindFields().ToArray())
            if (path.GetText() is { } text) Write(path, text);
    }

    /// <summary>Chooses what the system speaks, when it is offered.</summary>
    public void TranslateToDeviceLanguage()
    {
        var code = LanguageCode.GetCode();
        if (code.Length == 0 || AutoTranslateLanguages.Find(language => language.LanguageCode == code) is not { } language) return;
        SetLanguage(language);
        TriggerAutoTranslateListeners(language);
    }

    /// <summary>Undoes every change, the newest first. The choice stays.</summary>
    public void ResetLanguage()
    {
        foreach (var (target, undo) in _resetTranslations.AsEnumerable().Reverse())
            if (target.IsDestroyed) Log.Info("Reset Failed: Translatable object was destroyed");
            else undo();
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

    /// <summary>The labels of the scene whose texts are words and not kept from translation.</summary>
    public IEnumerable<Label> GetTranslatableTexts() => Node.Scene!.Roots.SelectMany(static root => root.AllBelow<Label>(onlyActive: false))
        .Where(label => label.Node.GetAbove<ExcludeFromTranslation>() == null && IsTextTranslatable(label.Text));

    /// <summary>Finds all texts of the scene. The same text is one phrase wherever it stands, and keeps its id when it is reworded.</summary>
    public void CollectTranslationTargets()
    {
        var sources = PhraseSourceSet.PhraseSources;
        if (sources.Exists(static source => source.PhraseSourcePaths.Exists(static path => path.TargetObject.IsDestroyed)))
            Log.Error("A tracked phrase provider has been deleted or reference has been broken. A clean is required");
        var known = sources.Where(static source => !string.IsNullOrEmpty(source.GetText())).ToDictionary(static source => source.GetText()!);
        foreach (var path in FindFields().Concat(GetTranslatableTexts().Select(static label => new PhraseSourcePath(label))).ToArray())
        {
            if (path.GetText() is not { Length: > 0 } text) continue;
            if (known.TryGetValue(text, out var source)) source.Add(path);
            else sources.Add(known[text] = new(path));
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

    /// <summary>Forgets texts whose phrases are gone.</summary>
    public void SyncListWithPhraseSet() => PhraseSourceSet.PhraseSources.RemoveAll(source => PhraseSet.Phrases.TrueForAll(phrase => phrase.Id != source.Id));

    public void CleanMissingTargets() => PhraseSourceSet.CleanPaths();

    /// <summary>Tells the log how many components there are that may say something.</summary>
    public void GetAllStagemolds() => Log.Info($"{Stage.Scenes.Roots.Sum(static root => root.AllBelow<Stagelet>(onlyActive: false).Count())}");

    /// <summary>The beginning of a new language.</summary>
    public List<Translation> GetRawTranslations() => PhraseSet.GetIds().ConvertAll(static id => new Translation(id, ""));

    protected override void OnDestroy() => ResetLanguage();

    private IEnumerable<PhraseSourcePath> FindFields() => Node.Scene!.Roots.SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false))
        .Where(static component => component is not (Label or LanguageManager)).SelectMany(component => PhraseSourcePath.Find(component, ForceTranslateFields));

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

    private void Write(PhraseSourcePath path, string phraseId) => _resetTranslations.Add((path.TargetObject, path.Write(Translate(phraseId))));
}

internal static class SceneFonts
{
    extension(Translator)
    {
        /// <summary>The look that texts of a look have in the language of their scene, where it has one of its own.</summary>
        public static TextStyle Translate(TextStyle font) => Stage.Current.Scenes.FindFirst<LanguageManager>()?.Translate(font) ?? font;
    }
}
