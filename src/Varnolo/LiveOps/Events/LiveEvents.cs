namespace Varnolo.LiveOps.Events;

/// <summary>What may run for some time. The numbers are saved.</summary>
public enum LiveEventType
{
    None = 0,
    StarterPack = 1,
    NoAds = 2,
    InfiniteLives = 3,
    StreakMode = 4,
    PiggyBank = 5,
    StarTournament = 6,
    StreakFusion = 7,
}

/// <summary>What runs now, and until when.</summary>
/// <param name="VariantID">Which of its kind.</param>
/// <param name="EndDateTime">UTC; the smallest date for what has no end. The same holds for its start.</param>
public readonly record struct LiveEventEndDate(LiveEventType LiveEventType, string VariantID, DateTime EndDateTime = default, DateTime StartDateTime = default)
{
    public static readonly LiveEventEndDate None = new(LiveEventType.None, "");

    public bool HasEnd => EndDateTime != default;
}
