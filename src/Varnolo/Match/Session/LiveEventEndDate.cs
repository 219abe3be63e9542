namespace Varnolo.Match.Session;

/// <summary>The kinds of offers and events that come and go.</summary>
public enum LiveEventType { None, StarterPack, NoAds, InfiniteLives, StreakMode, PiggyBank, StarTournament, StreakFusion }

/// <summary>The moments at which one of them may show itself.</summary>
public enum SurfacingTriggerType
{
    None, MainMenuHome, MainMenuStore, OnLoginHome, MainMenuAfterWin, MainMenuAfterLost, MainMenuAfterStore, MainMenuAfterStreakModeComplete,
    MainMenuAfterPvpWin, MainMenuAfterPvpLost,
    MainMenuAfterCustomizeTab, MainMenuAfterPvpTab,
}

/// <summary>One event that runs now; the default is none. Times are UTC.</summary>
/// <param name="EndDateTime">The smallest time for an event without an end.</param>
public readonly record struct LiveEventEndDate(LiveEventType LiveEventType, string? VariantID, DateTime EndDateTime, DateTime StartDateTime)
{
    public bool HasEnd => EndDateTime != default;
}
