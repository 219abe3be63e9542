/*
 * Checks the texts that players see about each other: PlayerNames.Clean filters and shortens
 * names, while Countries translates and recognises the names of countries.
 */
using System.Globalization;
using Varnolo.Online;

namespace Varnolo.Tests.Online;

public class PlayerNamesTests
{
    /// <summary>
    /// The default limit is 12 characters: "Player#99998" just fits, and "much too lon" is what
    /// remains of a longer name. Of five combining marks on one letter, two are kept. Marks on a
    /// leading space disappear along with it.
    /// </summary>
    [Theory]
    [InlineData("Zo\u00EB O'Neil", "Zo\u00EB O'Neil")]
    [InlineData("\u0E17\u0E35\u0E48\u0E23\u0E31\u0E01", "\u0E17\u0E35\u0E48\u0E23\u0E31\u0E01")]
    [InlineData("\u0915\u094D\u0937\u093F\u0924\u093F\u091C", "\u0915\u094D\u0937\u093F\u0924\u093F\u091C")]
    [InlineData("\u674E\u5C0F\u9F99", "\u674E\u5C0F\u9F99")]
    [InlineData("Player#99998", "Player#99998")]
    [InlineData("a\u2028b\u2029c\nd\u202E", "abcd")]
    [InlineData("Z\u0316\u0317\u0318\u0319\u031Aa", "Z\u0316\u0317a")]
    [InlineData(" \u0316\u0317a", "a")]
    [InlineData("<b>{0}", "b0")]
    [InlineData("\uFDFD\uFDFA\U00012219\u2E3B", "")]
    [InlineData("\u3164 \u2800\uFFA0\u200B\uD800\uFFFE", "")]
    [InlineData("much too long a name", "much too lon")]
    public void Player_names_are_cleaned_and_shortened_before_other_players_see_them(string text, string shown) => Assert.Equal(shown, PlayerNames.Clean(text));

    [Fact]
    public void Name_cleaning_leaves_country_names_unchanged()
    {
        // RegionInfo can't be created from the empty name of the invariant culture. The limit is
        // raised to 64 because the default of 12 would already cut "United States", which has 13
        // characters.
        foreach (var culture in CultureInfo.GetCultures(CultureTypes.SpecificCultures).Where(static culture => culture.Name.Length > 0))
            Assert.Equal(new RegionInfo(culture.Name).EnglishName, PlayerNames.Clean(new RegionInfo(culture.Name).EnglishName, 64));
    }

    [Theory]
    [InlineData("Germany", "de-AT", "Deutschland")]
    [InlineData("Germany", "zh-CN", "\u5FB7\u56FD")]
    [InlineData("Germany", "", "Germany")]
    [InlineData("Atlantis", "de-DE", "Atlantis")]
    public void Country_names_are_shown_in_the_players_language(string englishName, string culture, string shown) =>
        Assert.Equal(shown, Countries.Translate(englishName, CultureInfo.GetCultureInfo(culture)));

    [Theory]
    [InlineData("Peru", "PE", "Peru")]
    [InlineData("Deutschland", "DE", "Germany")]
    [InlineData("Come to bad.example", "", "")]
    public void Only_real_countries_are_recognised(string written, string code, string shown) => Assert.Equal(shown, Countries.Recognize(written, code));
}
