namespace Varnolo.Match.Engine;

public sealed record SowMoveData : MoveData
{
    public int SlotIndex { get; init; }

    /// <summary>For information only. The actual number of stones comes from the board.</summary>
    public int StoneCount { get; init; }
}

/// <summary>A change to the items that a player can use in this match.</summary>
public sealed record InventoryChangeMoveData : MoveData
{
    public string? InventoryType { get; init; }
    public int InventoryChangeAmount { get; init; }
}

public record BoostMoveData : MoveData
{
    public string? BoostType { get; init; }
    public InventoryChangeMoveData? InventoryChangeData { get; init; }

    /// <summary>The store that pays for the boost, or gains from it.</summary>
    public int PlayerStoreSlot { get; init; }
    public int TargetSlot { get; init; }

    /// <summary>The number of stones that the store pays.</summary>
    public virtual int Cost { get; init; }
}

public sealed record IncinerateMoveData : BoostMoveData;

public sealed record BackOneMoveData : BoostMoveData;

public sealed record SwapMoveData : BoostMoveData;

/// <summary>The data of a <see cref="BoostType.TakeOne"/> move, which never costs any stones.</summary>
public sealed record TakeOneMoveData : BoostMoveData
{
    public override int Cost { get => 0; init { } }
}

/// <summary>The player's decision whether to continue a lost round.</summary>
public sealed record KeepPlayingMoveData : MoveData
{
    public bool KeepPlaying { get; init; }

    /// <summary>The target that is offered. In a move that has been played, it's the target that applies.</summary>
    public int NewTargetScore { get; init; }

    /// <summary>The token that the decision uses up.</summary>
    public InventoryChangeMoveData? KeepPlayingTokenData { get; init; }

    /// <summary>The boosts that the player gets for continuing.</summary>
    public InventoryChangeMoveData? BoostChangeData { get; init; }

    /// <summary>The stones that were added. Null until the move has been played.</summary>
    public BoardStateData? AddStonesBoardState { get; init; }

    /// <summary>The player whose turn it is. Null until the move has been played.</summary>
    public string? TurnPlayerId { get; init; }
}

public sealed record AbortMatchMoveData : MoveData
{
    public string? AbortingPlayerId { get; init; }
    public string? AbortReason { get; init; }
    public DateTime AbortTimestamp { get; init; }
    public string? WinningPlayerId { get; init; }
}

public sealed record VictoryCheatMoveData : MoveData
{
    public bool IsWin { get; init; }
}
