using Varnolo.Core.Services;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session;

/// <summary>The popup in which the player gets ready for a level.</summary>
public interface IPreMatchService : IService
{
    bool CanShowPreMatchPopup(int level);

    /// <summary>Fills the popup for this opponent.</summary>
    void DetermineActiveDisplay(CharacterProfile opponent, int level);
}
