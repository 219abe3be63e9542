namespace Varnolo.Economy.Ads;

/// <summary>How an advert that pays something has ended. Only the first one pays.</summary>
public enum AdOutcome
{
    Completed,

    /// <summary>The player has left it before its end.</summary>
    Skipped,

    /// <summary>There was one, and it could not be shown.</summary>
    Failed,

    /// <summary>There is none now, or it is too soon for one.</summary>
    NoneAvailable,
}

public enum AdType { Interstitial = 0, Rewarded = 1, None = 2 }

/// <summary>A place in the game where an advert may run.</summary>
public readonly record struct AdObject(string Name, AdType Type);

/// <summary>For who follows all adverts. Whoever shows one is answered by <see cref="AdManager.Show"/>.</summary>
public interface AdListener
{
    void OnAdCompleted();
    void OnAdAvailable();
    void OnAdSkipped();
    void OnAdFailed();
}
