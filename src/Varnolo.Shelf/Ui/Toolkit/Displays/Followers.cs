using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Displays;

// Small behaviours that fit a node to the window or to the moment.

/// <summary>Takes the scale that belongs to the window's shape: that of the next wider shape, or of the widest.</summary>
internal sealed class AspectRatioScaler(params AspectRatioScaler.AspectRatioScale[] scales) : Stagelet
{
    public readonly record struct AspectRatioScale(Vector2 Ratio, Vector2 Scale)
    {
        public float AspectRatio => Ratio.Y == 0 ? 0 : Ratio.X / Ratio.Y;
    }

    private readonly AspectRatioScale[] _scales = [.. scales.OrderBy(static scale => scale.AspectRatio)];
    private float _savedAspectRatio;

    public float GetCurrentAspectRatio() => (float)Stage.View.PixelWidth / Stage.View.PixelHeight;

    public void CheckAspectRatio()
    {
        var ratio = GetCurrentAspectRatio();
        if (ratio != _savedAspectRatio) UpdateScale(ratio);
    }

    public void UpdateScale(float ratio)
    {
        _savedAspectRatio = ratio;
        if (_scales.Length > 0) Node.Scale = _scales.CeilOf(static scale => scale.AspectRatio, ratio).Item.Scale;
    }

    protected override void Update() => CheckAspectRatio();
}

/// <summary>Moves down and shrinks by what the screen's upper edge takes away.</summary>
internal sealed class SafeAreaFollower : Stagelet
{
    /// <summary>Its anchors span what may be used.</summary>
    public required Stagenode SafeArea { get; init; }
    public float YMultiplier { get; set; }
    public float ScaleMultiplier { get; set; } = 1;

    protected override void Update()
    {
        var gap = 1 - SafeArea.AnchorMax.Y;
        Node.WorldPosition = Node.WorldPosition with { Y = -gap * YMultiplier };
        Node.Scale = new((1 - gap) * (1 + gap * ScaleMultiplier));
    }
}

/// <summary>Hides the bar of the slider on its node when there is almost nothing to show.</summary>
internal sealed class SliderLowValueHider : Stagelet
{
    private const float LowValue = .02f;

    protected override void Update()
    {
        if (Node.Get<Slider>()?.Bar is { } bar) bar.Node.Active = Node.Get<Slider>()!.Value > LowValue;
    }
}

/// <summary>Lets a clip move its node before or behind others.</summary>
internal sealed class SortOrderAnimator : Stagelet
{
    public static readonly ClipProperty OrderProperty = new(
        static node => node.Get<SortOrderAnimator>()?.Order ?? 0,
        static (node, value) => { if (node.Get<SortOrderAnimator>() is { } animator) animator.Order = value; });

    public float Order { get; set; }

    protected override void Update() => Node.Order = (int)MathF.Round(Order);
}

/// <summary>Turns its node, counter-clockwise.</summary>
internal sealed class Rotator : Stagelet
{
    public bool RandomStartRotation { get; init; }

    /// <summary>Whether the speed is told in degrees or in turns.</summary>
    public bool Degrees { get; init; } = true;
    public float RotationPerSecond { get; set; } = 1;
    public float DegreesPerSecond { get; set; } = 1;

    protected override void OnEnable()
    {
        if (RandomStartRotation) Node.Rotation += System.Random.Shared.Next(360);
    }

    protected override void Update() => Node.Rotation = (Node.Rotation + (Degrees ? DegreesPerSecond : RotationPerSecond * 360) * Stage.Clock.Delta) % 360;
}

/// <summary>A clock for painters whose pictures move by themselves. It begins anew before its numbers lose their precision.</summary>
internal sealed class ShaderTime : Stagelet
{
    private const double Turn = 32 * Math.PI;

    public static float Time { get; private set; }

    protected override void Update() => Time = (float)(Stage.Clock.UnscaledTime % Turn);
}
