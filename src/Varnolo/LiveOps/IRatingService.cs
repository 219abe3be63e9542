using Varnolo.Core.Services;

namespace Varnolo.LiveOps;

/// <summary>Asks the player now and then how he likes the game.</summary>
public interface IRatingService : IService
{
    /// <summary>Goes on at once when there is nothing to ask, else when the player has answered.</summary>
    void TryRequestRating(int currentLevel, Action onComplete);
}
