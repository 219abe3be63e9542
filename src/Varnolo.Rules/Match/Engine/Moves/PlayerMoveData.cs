using Newtonsoft.Json;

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

    /// <summary>The target that was offered. After the move is played, the target that applies.</summary>
    [JsonProperty] public int NewTargetScore { get; internal set; }

    /// <summary>The token that the decision uses up.</summary>
    public InventoryChangeMoveData? KeepPlayingTokenData { get; init; }

    /// <summary>The boosts that the player gets for continuing.</summary>
    public InventoryChangeMoveData? BoostChangeData { get; init; }

    /// <summary>The stones that were added. Set when the move is played.</summary>
    [JsonProperty] public BoardStateData? AddStonesBoardState { get; internal set; }
    [JsonProperty] public string? TurnPlayerId { get; internal set; }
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
