/*
 * Checks that only a supported language is stored as the player's choice, and that system tags are
 * reduced to language codes.
 */
using Stagix;
using Varnolo.Languages;

namespace Varnolo.Tests.Languages;

public class LocalizationServiceTests
{
    [Fact]
    public async Task Only_supported_languages_can_be_selected()
    {
        using var language = new LanguageScope("en");
        var prefs = new Stageprefs();
        var service = new LocalizationService(prefs);
        await service.Initialize();
        service.ChangeLocale("xx");
        // Indexes start at 0, so the count is the first one past the end. Neither it nor -1 may
        // store anything.
        service.ChangeLocale(service.AvailableLocales.Count);
        service.ChangeLocale(-1);
        Assert.False(prefs.Has("selected-locale"));

        service.ChangeLocale("en");
        Assert.Equal("English (en)", prefs.GetString("selected-locale"));
    }

    /// <summary>
    /// Script and region are dropped after a hyphen or an underscore, and capitals become lower
    /// case.
    /// </summary>
    [Theory]
    [InlineData("zh-Hant-TW", "zh")]
    [InlineData("de_CH", "de")]
    [InlineData("PL", "pl")]
    public void Language_codes_are_taken_from_system_tags(string tag, string code) => Assert.Equal(code, Locale.GetCodeOfTag(tag));
}
