/*
 * Fixes which typed names are accepted as usernames and which words are masked in names.
 * Usernames.Read returns the trimmed name, or null if it is refused.
 */
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

public class UsernamesTests
{
    /// <summary>
    /// The length is checked after trimming: "Jo" is too short, 12 characters fit and 13 don't.
    /// Markup, line breaks, the line separator U+2028 and half a surrogate pair are refused.
    /// </summary>
    [Theory]
    [InlineData("  Anna K. ", "Anna K.")]
    [InlineData(" Jo ", null)]
    [InlineData("Twelve chars", "Twelve chars")]
    [InlineData("Thirteen char", null)]
    [InlineData("<b>Ann", null)]
    [InlineData("An\nna", null)]
    [InlineData("An\u2028na", null)]
    [InlineData("Anna\uD83C", null)]
    public void A_username_is_plain_text_of_limited_length(string typed, string? name) => Assert.Equal(name, Usernames.Read(typed));

    /// <summary>
    /// Some of these contain an offensive word as a part, such as "Harshit", so a plain substring
    /// search would fail here.
    /// </summary>
    [Theory]
    [InlineData("Harshit Benazir Ashita Saltwater Matsushita Ignazio Thure Pornchai Slutsky Iwanka Merdeka Snigger Kike Dick Cl4ss Diputado Player#14557")]
    [InlineData("Сукачёв Şükran Müller Łukasz さゆり 민준 小明 عائشة")]
    public void Harmless_names_are_not_censored(string names) =>
        Assert.All(names.Split(' '), static name => Assert.Equal(name, Varnolo.Online.Profanity.Mask(name)));

    /// <summary>
    /// Each masked character gives one asterisk, and the rest of the name stays. The digit in
    /// "Sh1t" counts as a letter.
    /// </summary>
    [Theory]
    [InlineData("shit", "****")]
    [InlineData("BigSh1t99", "Big****99")]
    [InlineData("x_nazi_x", "x_****_x")]
    [InlineData("mefuckyou", "me****you")]
    public void Offensive_names_are_censored(string name, string masked) => Assert.Equal(masked, Varnolo.Online.Profanity.Mask(name));
}
