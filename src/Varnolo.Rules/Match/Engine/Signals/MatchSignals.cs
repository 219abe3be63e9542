using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

// What views tell the input controller, which makes moves of it.

/// <summary>A pit was chosen.</summary>
public sealed class SlotIndexSignal : Signal
{
    public int SlotIndex { get; set; }
    public string? PlayerId { get; set; }

    /// <summary>Set by the input controller when a move was made of it.</summary>
    public bool IsTaken { get; set; }
}

/// <summary>A boost was picked for use.</summary>
public sealed class BoostSignal : Signal
{
    public string? BoostType { get; set; }
    public string? PlayerId { get; set; }
}

public sealed class CancelBoostSignal : Signal
{
    public string? PlayerId { get; set; }
}

public sealed class InventorySignal : Signal;

public sealed class CancelInventorySignal : Signal
{
    public string? PlayerId { get; set; }
}

/// <summary>Items were bought during the match.</summary>
public sealed class AddInventorySignal : Signal
{
    public string? InventoryItem { get; set; }
    public int Amount { get; set; }
    public string? PlayerId { get; set; }
}

/// <summary>The player goes on after a lost round, or gives up.</summary>
public sealed class KeepPlayingSignal : Signal
{
    public bool KeepPlaying { get; set; }
    public int NewTargetScore { get; set; }
    public string? KeepPlayingBoostType { get; set; }
    public int KeepPlayingBoostAmount { get; set; }
}

public sealed class AbortMatchSignal : Signal
{
    public string? PlayerId { get; set; }
    public string AbortReason { get; set; } = "User aborted match";
}

/// <summary>A development tool ends the match as won or lost.</summary>
public sealed class VictorySignal : Signal
{
    public VictorySignal() => SourceView = "Debug";

    public bool IsWin { get; set; }
}
