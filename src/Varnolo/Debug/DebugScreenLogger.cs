using Stagix;

namespace Varnolo.Debug;

/// <summary>The frame of the debug overlay.</summary>
public sealed class DebugScreenManager : Stagelet
{
    /// <summary>Whether the overlay opens by itself.</summary>
    public bool IsVisibleOnStart { get; set; }
}

/// <summary>The overlay's log screen. It counts as attached while it is there to show lines.</summary>
public sealed class DebugScreenLogger : Stagelet
{
    public static event Action<DebugScreenLogger>? OnDebugScreenAttached;

    public required DebugScreenManager Manager { get; init; }

    public bool IsAttached => IsRunning;

    protected override void OnEnable() => OnDebugScreenAttached?.Invoke(this);
}
