namespace Varnolo.LiveOps.Rating;

public enum ReviewResult { Completed = 0, Failed = 1, NotAvailable = 2, Cancelled = 3 }

/// <summary>Where players can tell others what they think of the game.</summary>
public interface IRatingPlatform
{
    /// <summary>As reports call it.</summary>
    string Name { get; }

    /// <param name="onComplete">Told what has really become of it.</param>
    void RequestReview(Action<ReviewResult> onComplete);
}

/// <summary>For machines without a store.</summary>
public sealed class UnknownRatingPlatform : IRatingPlatform
{
    public string Name => "desktop";

    public void RequestReview(Action<ReviewResult> onComplete)
    {
        Log.Warning("[UnknownRatingPlatform] Rating not supported on this platform");
        onComplete(ReviewResult.NotAvailable);
    }
}
