namespace Varnolo.Match.Session;

/// <summary>The types of temporary offers and events.</summary>
public enum LiveEventType { None, StarterPack, NoAds, InfiniteLives, StreakMode, PiggyBank, StarTournament, StreakFusion }

/// <summary>When an offer or event may appear.</summary>
public enum SurfacingTriggerType
{
    None, MainMenuHome, MainMenuStore, OnLoginHome, MainMenuAfterWin, MainMenuAfterLost, MainMenuAfterStore, MainMenuAfterStreakModeComplete,
    MainMenuAfterPvpWin, MainMenuAfterPvpLost,
    MainMenuAfterCustomizeTab, MainMenuAfterPvpTab,
}

/// <summary>
/// An event that is currently running, with its times in UTC. The default value means that there is none.
/// </summary>
/// <param name="EndDateTime">The default value if the event has no end.</param>
public readonly record struct LiveEventEndDate(LiveEventType LiveEventType, string? VariantID, DateTime EndDateTime, DateTime StartDateTime)
{
    public bool HasEnd => EndDateTime != default;
}
