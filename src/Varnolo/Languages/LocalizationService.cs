using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Languages;

/// <summary>Chooses the language that the game speaks, and remembers the player's choice.</summary>
/// <param name="asked">What a developer or tester wants to see, whatever the player has chosen.</param>
public sealed class LocalizationService(Stageprefs prefs, Locale? asked = null) : BaseService(autoInitialize: true)
{
    private const string SelectedLocale = "selected-locale", PlayerVariables = "global-player";

    /// <summary>What the player can choose from: the languages that have words.</summary>
    public IReadOnlyList<Locale> AvailableLocales { get; } = [.. Locale.All.Where(Translator.Speaks)];

    /// <summary>Chooses by place in <see cref="AvailableLocales"/>; a place beyond them changes nothing.</summary>
    public void ChangeLocale(int index)
    {
        if (index >= 0 && index < AvailableLocales.Count) Choose(AvailableLocales[index]);
    }

    /// <summary>Chooses by code; one that the game does not speak changes nothing.</summary>
    public void ChangeLocale(string code)
    {
        if (AvailableLocales.FirstOrDefault(locale => locale.Code == code) is { } locale) Choose(locale);
    }

    public void ChangeLocale(Locale locale)
    {
        if (AvailableLocales.Contains(locale)) Choose(locale);
    }

    public void UpdateStageprefs(string key, string value) => prefs.Set(key, value);

    /// <summary>Speaks the player's language before the game's services do, or without them.</summary>
    public static void SpeakAhead(Stageprefs prefs, Locale? asked) => new LocalizationService(prefs, asked).ChooseLanguage();

    /// <summary>What any text may say of the player, or null when nobody has told anything.</summary>
    public static IReadOnlyDictionary<string, CombinedText>? GetPersistentVariables() =>
        Translator.Variables.TryGetValue(PlayerVariables, out var group) ? group : null;

    protected override Task OnInitialize()
    {
        ChooseLanguage();
        return Task.CompletedTask;
    }

    private void ChooseLanguage()
    {
        if ((asked ?? FindChosen() ?? FindPreferred()) is { } locale) Speak(locale);
    }

    /// <summary>The player's own choice: "Polish (pl)", or only the code.</summary>
    private Locale? FindChosen()
    {
        var chosen = prefs.GetString(SelectedLocale);
        return AvailableLocales.FirstOrDefault(locale => chosen == locale.ToString() || chosen == locale.Code);
    }

    /// <summary>The first of the system's languages that the game speaks and this machine can write, else English. Without a system the game stays as it is.</summary>
    private Locale? FindPreferred() => PlayerCulture.PreferredLanguages.Count == 0 ? null
        : PlayerCulture.PreferredLanguages.Select(tag => AvailableLocales.FirstOrDefault(locale => locale.Code == Locale.GetCodeOfTag(tag)))
                .FirstOrDefault(static locale => locale is { CanBeWritten: true })
            ?? Locale.English;

    private void Choose(Locale locale)
    {
        Speak(locale);
        UpdateStageprefs(SelectedLocale, locale.ToString());
    }

    private static void Speak(Locale locale) => Translator.Speak(locale);
}
