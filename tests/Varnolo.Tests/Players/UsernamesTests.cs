using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

public class UsernamesTests
{
    [Theory]
    [InlineData("  Anna K. ", "Anna K.")]
    [InlineData(" Jo ", null)]
    [InlineData("Twelve chars", "Twelve chars")]
    [InlineData("Thirteen char", null)]
    [InlineData("<b>Ann", null)]
    [InlineData("An\nna", null)]
    [InlineData("An\u2028na", null)]
    [InlineData("Anna\uD83C", null)]
    public void A_name_is_plain_text_of_some_length(string typed, string? name) => Assert.Equal(name, Usernames.Read(typed));
}
