using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

// Sent by views to the input controller, which turns them into moves.

/// <summary>A pit was selected.</summary>
public sealed class SlotIndexSignal : Signal
{
    public int SlotIndex { get; set; }
    public string? PlayerId { get; set; }

    /// <summary>Set by the input controller if the signal led to a move.</summary>
    public bool IsHandled { get; set; }
}

/// <summary>A boost was selected.</summary>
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

/// <summary>The player continues a lost round or gives up.</summary>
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

/// <summary>Sent by development tools to end the match as won or lost.</summary>
public sealed class VictorySignal : Signal
{
    public VictorySignal() => SourceView = "Debug";

    public bool IsWin { get; set; }
}
