/*
 * Checks how names and numbers are filled into phrases, how a number selects its plural form in
 * several languages, and that a label follows the player's culture.
 */
using System.Globalization;
using Stagix;
using Varnolo.Languages;

namespace Varnolo.Tests.Languages;

public class CombinerTests
{
    /// <summary>
    /// Indexes start at 1, and an index without a value gives a dash. A placeholder without an
    /// index takes the first value, and a plural choice on a name that isn't a number gives
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData("_{@1}_ meets _{@2}_ and _{@3}_", "Mira meets Odo and -")]
    [InlineData("_{@}_, _{@}_!", "Mira, Mira!")]
    [InlineData("Nobody", "Nobody")]
    [InlineData("_{@1|one|many}_", "")]
    public void Placeholders_are_replaced_by_names(string statement, string expected)
    {
        var text = CombinedText.Get(statement, ["Mira", "Odo"]);
        Assert.Equal(expected, text.ToString());
        Assert.Equal(expected, text.ToEnglish());
    }

    [Fact]
    public void Each_number_selects_its_own_plural_form()
    {
        const string Statement = "_{@1}_ _{@1|stone|stones}_ in _{@2}_ _{@2|pit|pits}_";
        // The second choice has to read 1,000 despite its separator.
        Assert.Equal("1 stone in 1,000 pits", CombinedText.Get(Statement, ["1", "1,000"]).ToString());
        Assert.Equal(
            ["1 life", "-1 lives", "1,234,567 lives"],
            new[] { 1, -1, 1234567 }.Select(static lives => Combiner.Combine("_{@}_ life", "_{@}_ lives", lives).ToString()));
    }

    [Theory]
    [InlineData("pl", "2 0 1 2 2 2 2 1 2 1")]
    [InlineData("ru", "2 0 1 2 2 2 0 1 2 1")]
    [InlineData("ar", "0 1 2 3 4 4 4 4 5 5")]
    public void Languages_use_their_own_plural_rules(string code, string forms)
    {
        // Each digit in forms belongs to the number at the same position. For 21, Polish expects
        // form 2 and Russian form 0.
        decimal[] stones = [0, 1, 2, 5, 11, 12, 21, 22, 100, 102];
        Assert.Equal(forms, string.Join(' ', stones.Select(Locale.Find(code)!.GetPluralForm)));
    }

    [Fact]
    public void A_label_updates_its_text_when_the_language_changes()
    {
        var label = new Label(CombinedText.Get("_{@1}_ gems", [CombinedText.Number(1250)]), new(40));
        Assert.Equal("1,250 gems", label.Text);
        try
        {
            PlayerCulture.Current = CultureInfo.GetCultureInfo("de-DE");
            Assert.Equal("1.250 gems", label.Text);
        }
        finally
        {
            // ResetLanguage returns early while the locale is English, so it wouldn't undo a
            // change of the culture alone.
            PlayerCulture.Current = CultureInfo.InvariantCulture;
        }
    }
}
