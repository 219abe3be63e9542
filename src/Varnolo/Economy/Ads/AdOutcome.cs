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

internal static class AdOutcomeExtensions
{
    /// <summary>Whether the player saw at least a part of the advert.</summary>
    public static bool WasSeen(this AdOutcome outcome) => outcome is AdOutcome.Completed or AdOutcome.Skipped;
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
