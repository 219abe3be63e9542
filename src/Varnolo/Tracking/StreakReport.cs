namespace Varnolo.Tracking;

/// <summary>The state of a win-streak event, as it appears in reports.</summary>
public sealed record StreakReport
{
    public required string EventType { get; init; }
    public required string VariantID { get; init; }

    /// <summary>The number of consecutive wins needed.</summary>
    public required int Goal { get; init; }

    public required int CurrentStreak { get; init; }
    public required int HighestStreak { get; init; }

    /// <summary>The level at which the streak started, or last restarted.</summary>
    public required int StartingLevel { get; init; }

    public required int Resets { get; init; }
    public required int PopupViews { get; init; }
}
