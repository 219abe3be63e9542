using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Diagnostics;

/// <summary>A coloured overlay that fades quickly at first and then lingers faintly.</summary>
internal abstract class Flash : Graphic
{
    // How far a flash can fade in one frame, in seconds. Otherwise the flash for a slow frame would be over after that frame.
    private const float MaxFadeStep = .016f;

    private static readonly Sprite Shade = new(static (canvas, area) => canvas.DrawRect(area, new() { Color = SKColors.White }));

    private float _fadeTimer;

    public float FadeTime { get; set; } = .5f;

    /// <summary>Whether to log each event as well.</summary>
    public bool LogEvent { get; set; }

    /// <summary>The fraction of the window's width that the flash covers, from the left.</summary>
    protected virtual float WidthFraction => 1;

    internal float Strength => _fadeTimer <= 0 ? 0 : MathF.Pow(_fadeTimer / FadeTime, 5);

    /// <summary>Returns a description of the event in this frame, or null if there was none.</summary>
    protected abstract string? DetectEvent();

    protected override void Update()
    {
        _fadeTimer = Math.Max(0, _fadeTimer - Math.Min(Stage.Clock.Delta, MaxFadeStep));
        if (DetectEvent() is not { } description) return;
        _fadeTimer = FadeTime;
        if (LogEvent) Log.Warning(description);
    }

    protected override void Draw(DrawList list)
    {
        if (_fadeTimer <= 0) return;
        var window = Stage.View.Visible;
        list.Sprite(Shade, new(window.XMin, window.YMin, window.Width * WidthFraction, window.Height), Color with { A = Strength });
    }
}

/// <summary>Flashes the left half of the window when a frame took too long.</summary>
internal sealed class SlowFrameFlash : Flash
{
    public SlowFrameFlash() => Color = new(.5f, 0, 0);

    public float MaxFrameMs { get; set; } = 17;

    protected override float WidthFraction => .5f;

    protected override string? DetectEvent()
    {
        var milliseconds = Stage.Clock.UnscaledDelta * 1000;
        return milliseconds > MaxFrameMs ? $"!Slow Frame {Stage.Clock.Frame} {milliseconds}ms" : null;
    }
}

/// <summary>Flashes the window after a garbage collection.</summary>
internal sealed class GarbageCollectFlash : Flash
{
    private long _lastMemory;

    public GarbageCollectFlash() => Color = new(0, 0, .5f);

    protected override string? DetectEvent()
    {
        var memory = GC.GetTotalMemory(forceFullCollection: false);
        var before = _lastMemory;
        _lastMemory = memory;
        return memory < before ? $"!Garbage Collection {Stage.Clock.Frame}" : null;
    }
}
