/*
 * Builds one shared profile for each boss when the list is first needed, taking the picture from
 * the cast member of the same name.
 */
using Varnolo.Art.Avatars;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Sagas;

/// <summary>The bosses, who are the opponents at every tenth level. Tables refer to them by name.</summary>
internal static class Bosses
{
    public static readonly IReadOnlyList<MainCharacterProfile> All =
    [
        Create("Enna"),
        Create("Bram"),
        Create("Suri"),
        Create("Otis"),
        Create("Tove"),
        Create("Nilo"),
        Create("Mira"),
        Create("Juno"),
        Create("Kofi"),
        Create("Lotte"),
        Create("Ravi"),
        Create("Yara"),
        Create("Ivo"),
        Create("Zola"),
        Create("Piet"),
        Create("Amara"),
        Create("Finn"),
        Create("Sana"),
        Create("Gus"),
        Create("Hedda"),
    ];

    /// <summary>
    /// The name must exist in Cast, or the static list can't be created and using it throws. "Enna"
    /// gives the response key "boss.enna", whatever the system language.
    /// </summary>
    private static MainCharacterProfile Create(string name) =>
        new(name, name)
        {
            Avatar = new(name, ""),
            Image = StaticAvatars.Boss(Cast.Find(name)!.Outfit),
            ChallengeResponse = $"boss.{name.ToLowerInvariant()}",
        };
}
