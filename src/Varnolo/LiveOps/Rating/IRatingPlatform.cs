using Varnolo.Economy.StandIns;

namespace Varnolo.LiveOps.Rating;

/// <summary>A place where players can publicly rate the game.</summary>
internal interface IRatingPlatform
{
    /// <summary>The name used in reports.</summary>
    string Name { get; }

    /// <param name="onComplete">Called with the outcome of the request.</param>
    void RequestReview(Action<ReviewResult> onComplete);
}

/// <summary>The rating platform for machines without a store. Testers can set the outcome of a review.</summary>
internal sealed class UnknownRatingPlatform(StandInAnswers? answers = null) : IRatingPlatform
{
    public string Name => "desktop";

    public void RequestReview(Action<ReviewResult> onComplete)
    {
        if (answers?.Review == null) Log.Warning("[UnknownRatingPlatform] Rating not supported on this platform");
        onComplete(answers?.Review ?? ReviewResult.NotAvailable);
    }
}
