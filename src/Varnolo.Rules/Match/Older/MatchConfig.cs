namespace Varnolo.Match.Older;

/// <summary>What both sides of a match must agree on.</summary>
public sealed record MatchConfig
{
    public string? StartingPlayerId { get; init; }
    public string? Player1Id { get; init; }
    public string? Player2Id { get; init; }
    public string? MatchId { get; init; }

    /// <summary>The stones that win.</summary>
    public int BallCountGoal { get; init; }
    public float DisconnectBufferSeconds { get; init; }

    /// <summary>The stones in the pits and the store of each side at the start.</summary>
    public int[]? Player1SlotDesign { get; init; }
    public int[]? Player2SlotDesign { get; init; }
    public int Player1Store { get; init; }
    public int Player2Store { get; init; }
}
