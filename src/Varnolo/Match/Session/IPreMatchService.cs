using Varnolo.Core.Services;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session;

/// <summary>The popup in which the player gets ready for a level.</summary>
public interface IPreMatchService : IService
{
    /// <summary>Raised each time the popup shows a boss.</summary>
    event Action? BossShown;

    /// <summary>Raised each time the popup shows an opponent who isn't a boss.</summary>
    event Action? OrdinaryOpponentShown;

    bool CanShowPreMatchPopup(int level);

    /// <summary>Prepares the popup for this opponent. Must be called before it's shown.</summary>
    void Prepare(CharacterProfile opponent, int level);

    void ClosePopups();
}
