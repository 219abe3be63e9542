using Varnolo.Art;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Sagas;

/// <summary>Who waits at every tenth level, by the name that the tables use.</summary>
internal static class Bosses
{
    public static readonly IReadOnlyList<MainCharacterProfile> All =
    [
        Create("Enna", "My braids are tight and so are my rows."),
        Create("Bram", "Keep your cap on, this goes fast."),
        Create("Suri", "I have counted your stones already."),
        Create("Otis", "Slow hands, full store."),
        Create("Tove", "You will not see it coming. I will."),
        Create("Nilo", "One more round? There is always one more."),
        Create("Mira", "The last pit is mine."),
    ];

    private static MainCharacterProfile Create(string name, string response) =>
        new(name, name) { Image = BossArt.Portrait(Character.All.First(character => character.Id == name)), ChallengeResponse = response };
}
