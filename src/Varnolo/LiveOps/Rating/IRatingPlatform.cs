using Varnolo.Economy.StandIns;

namespace Varnolo.LiveOps.Rating;

/// <summary>Where players can tell others what they think of the game.</summary>
internal interface IRatingPlatform
{
    /// <summary>As reports call it.</summary>
    string Name { get; }

    /// <param name="onComplete">Told what has really become of it.</param>
    void RequestReview(Action<ReviewResult> onComplete);
}

/// <summary>For machines without a store. A tester can say how a review ends.</summary>
internal sealed class UnknownRatingPlatform(StandInAnswers? answers = null) : IRatingPlatform
{
    public string Name => "desktop";

    public void RequestReview(Action<ReviewResult> onComplete)
    {
        if (answers?.Review == null) Log.Warning("[UnknownRatingPlatform] Rating not supported on this platform");
        onComplete(answers?.Review ?? ReviewResult.NotAvailable);
    }
}
