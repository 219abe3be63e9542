using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>Occasionally asks the player to rate the game.</summary>
public interface IRatingService : IService
{
    /// <summary>Whether this service has opened the popup. Otherwise, a tester has, and the answer doesn't count.</summary>
    bool HasAsked { get; }

    /// <summary>Whether the player should be asked after this level.</summary>
    bool ShouldRequestReview(int currentLevel);

    /// <summary>
    /// Asks the player for a rating if it's time for that. Calls the action after the answer, or immediately if the player isn't asked.
    /// </summary>
    void TryRequestRating(int currentLevel, Action? onComplete);

    void SubmitRating(int stars, string? feedback);

    /// <summary>Called when the player doesn't want to answer.</summary>
    void CancelRating();

    void OnStarSelected(int stars, int? previousStars);

    /// <summary>Must be called when the popup has closed, for whatever reason.</summary>
    void OnPopupClosed();
}
