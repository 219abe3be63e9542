using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Languages;

/// <summary>Selects the game's language, and remembers the player's choice.</summary>
/// <param name="requestedLocale">The language that a developer or tester has requested, which overrides the player's choice.</param>
public sealed class LocalizationService(Stageprefs prefs, Locale? requestedLocale = null) : BaseService(autoInitialize: true)
{
    private const string SelectedLocale = "selected-locale", PlayerVariables = "global-player";

    /// <summary>The languages that the player can choose from, which are those with translations.</summary>
    public IReadOnlyList<Locale> AvailableLocales { get; } = [.. Locale.All.Where(Translator.HasTranslations)];

    /// <summary>Selects a language by its index in <see cref="AvailableLocales"/>. An invalid index changes nothing.</summary>
    public void ChangeLocale(int index)
    {
        if (index >= 0 && index < AvailableLocales.Count) SelectAndSave(AvailableLocales[index]);
    }

    /// <summary>Selects a language by its code. If it isn't available, nothing changes.</summary>
    public void ChangeLocale(string code)
    {
        if (AvailableLocales.FirstOrDefault(locale => locale.Code == code) is { } locale) SelectAndSave(locale);
    }

    public void ChangeLocale(Locale locale)
    {
        if (AvailableLocales.Contains(locale)) SelectAndSave(locale);
    }

    public void UpdateStageprefs(string key, string value) => prefs.Set(key, value);

    /// <summary>Applies the player's language without the game's services, for example before they start.</summary>
    public static void ApplyLanguageEarly(Stageprefs prefs, Locale? requestedLocale) => new LocalizationService(prefs, requestedLocale).ApplyLanguage();

    /// <summary>The values about the player that any text can use. Null if none have been set.</summary>
    public static IReadOnlyDictionary<string, CombinedText>? GetPersistentVariables() =>
        Translator.Variables.TryGetValue(PlayerVariables, out var group) ? group : null;

    protected override Task OnInitialize()
    {
        ApplyLanguage();
        return Task.CompletedTask;
    }

    private void ApplyLanguage()
    {
        if ((requestedLocale ?? FindSavedLocale() ?? FindSystemLocale()) is { } locale) Translator.SetLanguage(locale);
    }

    /// <summary>The player's own choice, which is stored as "Polish (pl)" or only as the code.</summary>
    private Locale? FindSavedLocale()
    {
        var saved = prefs.GetString(SelectedLocale);
        return AvailableLocales.FirstOrDefault(locale => saved == locale.ToString() || saved == locale.Code);
    }

    /// <summary>
    /// The first of the system's languages that is available and that this machine can display, otherwise English. Null if the system
    /// reports no languages, so that the current one stays.
    /// </summary>
    private Locale? FindSystemLocale()
    {
        if (PlayerCulture.PreferredLanguages.Count == 0) return null;
        foreach (var tag in PlayerCulture.PreferredLanguages)
        {
            var code = Locale.GetCodeOfTag(tag);
            var locale = AvailableLocales.FirstOrDefault(locale => locale.Code == code);
            if (locale is { CanBeWritten: true }) return locale;
        }
        return Locale.English;
    }

    private void SelectAndSave(Locale locale)
    {
        Translator.SetLanguage(locale);
        UpdateStageprefs(SelectedLocale, locale.ToString());
    }
}
