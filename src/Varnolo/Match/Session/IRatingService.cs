using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>Asks the player now and then how he likes the game.</summary>
public interface IRatingService : IService
{
    /// <summary>Whether the player is asked after the level.</summary>
    bool ShouldRequestReview(int currentLevel);

    /// <summary>Goes on at once when there is nothing to ask, else when the player has answered.</summary>
    void TryRequestRating(int currentLevel, Action? onComplete);

    void SubmitRating(int stars, string? feedback);

    /// <summary>The player does not want to answer.</summary>
    void CancelRating();

    void OnStarSelected(int stars, int? previousStars);

    /// <summary>Call it when the popup has gone, however it was closed.</summary>
    void OnPopupClosed();
}
