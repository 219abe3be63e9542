using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session;

/// <summary>Other names for members of <see cref="IPreMatchService"/>. A main challenge is a boss, and a node challenge is any other opponent on the map.</summary>
public static class PreMatchServiceExtensions
{
    public static void DetermineActiveDisplay(this IPreMatchService popup, CharacterProfile opponent, int level) => popup.Prepare(opponent, level);

    public static void RegisterMainChallengeDisplay(this IPreMatchService popup, Action onDisplayPopup) => popup.BossShown += onDisplayPopup;
    public static void DeregisterMainChallengeDisplay(this IPreMatchService popup, Action onDisplayPopup) => popup.BossShown -= onDisplayPopup;
    public static void RegisterNodeChallengeDisplay(this IPreMatchService popup, Action onDisplayPopup) => popup.OrdinaryOpponentShown += onDisplayPopup;
    public static void DeregisterNodeChallengeDisplay(this IPreMatchService popup, Action onDisplayPopup) => popup.OrdinaryOpponentShown -= onDisplayPopup;
}
