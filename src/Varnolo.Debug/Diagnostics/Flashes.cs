using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Diagnostics;

/// <summary>A colour over the picture that fades quickly and then lingers faintly.</summary>
internal abstract class Flash : Graphic
{
    // A slow frame must not eat the flash that tells of it.
    private const float LongestStep = .016f;

    private float _fadeTimer;

    public float FadeTime { get; set; } = .5f;

    /// <summary>Also writes each event into the log.</summary>
    public bool LogEvent { get; set; }

    /// <summary>The share of the window's width that it covers, from the left.</summary>
    protected virtual float Share => 1;

    internal float Strength => _fadeTimer <= 0 ? 0 : MathF.Pow(_fadeTimer / FadeTime, 5);

    /// <summary>What has happened in this frame, or null.</summary>
    protected abstract string? Look();

    protected override void Update()
    {
        _fadeTimer = Math.Max(0, _fadeTimer - Math.Min(Stage.Clock.Delta, LongestStep));
        if (Look() is not { } what) return;
        _fadeTimer = FadeTime;
        if (LogEvent) Log.Warning(what);
    }

    protected override void Draw(DrawList list)
    {
        if (_fadeTimer <= 0) return;
        var window = Stage.View.Visible;
        list.Sprite(Shade, new(window.XMin, window.YMin, window.Width * Share, window.Height), Color with { A = Strength });
    }

    private static readonly Sprite Shade = new(static (canvas, area) => canvas.DrawRect(area, new() { Color = SKColors.White }));
}

/// <summary>Shows on the left half that a frame took too long.</summary>
internal sealed class SlowFrameFlash : Flash
{
    public SlowFrameFlash() => Color = new(.5f, 0, 0);

    public float MaxFrameMs { get; set; } = 17;

    protected override float Share => .5f;

    protected override string? Look() =>
        Stage.Clock.UnscaledDelta * 1000 is var length && length > MaxFrameMs ? $"!Slow Frame {Stage.Clock.Frame} {length}ms" : null;
}

/// <summary>Shows that memory was cleaned up.</summary>
internal sealed class GarbageCollectFlash : Flash
{
    private long _lastMemory;

    public GarbageCollectFlash() => Color = new(0, 0, .5f);

    protected override string? Look()
    {
        var memory = GC.GetTotalMemory(forceFullCollection: false);
        var before = _lastMemory;
        _lastMemory = memory;
        return memory < before ? $"!Garbage Collection {Stage.Clock.Frame}" : null;
    }
}
