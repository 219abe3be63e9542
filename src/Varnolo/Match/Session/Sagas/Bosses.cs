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
        Create("Juno", "More stones? I never say no."),
        Create("Kofi", "Leave me a gap. Go on."),
        Create("Lotte", "Fourteen stones, one pit, no key."),
        Create("Ravi", "I only need one eye to count yours."),
        Create("Yara", "I know where every stone will land."),
        Create("Ivo", "In my day we sowed uphill."),
        Create("Zola", "Take the treasure. I will wait."),
        Create("Piet", "What clock?"),
        Create("Amara", "I dig where you forgot to look."),
        Create("Finn", "Done. Your turn. Done. Your turn."),
        Create("Sana", "One stone short, as always."),
        Create("Gus", "I brought everything. Twice."),
        Create("Hedda", "So you are the one they talk about."),
    ];

    private static MainCharacterProfile Create(string name, string response) =>
        new(name, name) { Image = BossArt.Portrait(Character.Find(name)), ChallengeResponse = response };
}
