namespace Varnolo.Match.Older;

/// <summary>The settings on which both sides of a match must agree.</summary>
public sealed record MatchConfig
{
    public string? StartingPlayerId { get; init; }
    public string? Player1Id { get; init; }
    public string? Player2Id { get; init; }
    public string? MatchId { get; init; }

    /// <summary>The number of stones that a player needs to win.</summary>
    public int BallCountGoal { get; init; }
    public float DisconnectBufferSeconds { get; init; }

    /// <summary>The stones in each side's pits and store at the start.</summary>
    public int[]? Player1SlotDesign { get; init; }
    public int[]? Player2SlotDesign { get; init; }
    public int Player1Store { get; init; }
    public int Player2Store { get; init; }
}
