using Varnolo.Core.Services;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session;

/// <summary>The popup in which the player gets ready for a level.</summary>
public interface IPreMatchService : IService
{
    bool CanShowPreMatchPopup(int level);

    /// <summary>Prepares the popup for this opponent. Must be called before it's shown.</summary>
    void DetermineActiveDisplay(CharacterProfile opponent, int level);

    /// <summary>From now on, calls the action each time the popup shows a boss.</summary>
    void RegisterMainChallengeDisplay(Action onDisplayPopup);
    void DeregisterMainChallengeDisplay(Action onDisplayPopup);

    /// <summary>From now on, calls the action each time the popup shows an opponent who isn't a boss.</summary>
    void RegisterNodeChallengeDisplay(Action onDisplayPopup);
    void DeregisterNodeChallengeDisplay(Action onDisplayPopup);

    void ClosePopups();
}
