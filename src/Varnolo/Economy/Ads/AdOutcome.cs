namespace Varnolo.Economy.Ads;

/// <summary>How an advert ended. A rewarded advert only earns its reward if it's <see cref="Completed"/>.</summary>
public enum AdOutcome
{
    Completed,

    /// <summary>The player closed the advert before the end.</summary>
    Skipped,

    /// <summary>An advert was ready but couldn't be shown.</summary>
    Failed,

    /// <summary>No advert is ready, or it's too soon for one.</summary>
    NoneAvailable,
}

public enum AdType { Interstitial = 0, Rewarded = 1, None = 2 }

/// <summary>A place in the game where an advert may run.</summary>
public readonly record struct AdObject(string Name, AdType Type);

/// <summary>Notified of every advert. Code that shows one gets its outcome from <see cref="AdManager.Show"/> instead.</summary>
public interface AdListener
{
    void OnAdCompleted();
    void OnAdAvailable();
    void OnAdSkipped();
    void OnAdFailed();
}
