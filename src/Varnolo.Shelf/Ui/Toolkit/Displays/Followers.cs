using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Displays;

// Small components that adjust a node to the window or to a changing value.

/// <summary>Scales its node for the window's aspect ratio. Uses the next wider ratio in the list, or else the widest.</summary>
internal sealed class AspectRatioScaler(params AspectRatioScaler.AspectRatioScale[] scales) : Stagelet
{
    public readonly record struct AspectRatioScale(Vector2 Ratio, Vector2 Scale)
    {
        public float AspectRatio => Ratio.Y == 0 ? 0 : Ratio.X / Ratio.Y;
    }

    private readonly AspectRatioScale[] _scales = [.. scales.OrderBy(static scale => scale.AspectRatio)];
    private float _savedAspectRatio;

    public float GetCurrentAspectRatio() => (float)Stage.View.PixelWidth / Stage.View.PixelHeight;

    /// <summary>Updates the scale if the window's aspect ratio has changed.</summary>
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

/// <summary>Moves its node down and shrinks it, depending on how much of the screen's upper edge is unusable.</summary>
internal sealed class SafeAreaFollower : Stagelet
{
    /// <summary>A node whose anchors span the usable area.</summary>
    public required Stagenode SafeArea { get; init; }

    /// <summary>How far the node would move down if the whole screen were unusable, in scene units.</summary>
    public float YMultiplier { get; set; }

    /// <summary>How much of the shrinking to undo. With 0, the node shrinks as much as the usable area. With 1, it almost keeps its size.</summary>
    public float ScaleMultiplier { get; set; } = 1;

    protected override void Update()
    {
        // The unusable part of the screen's height.
        var gap = 1 - SafeArea.AnchorMax.Y;
        var usableHeight = 1 - gap;
        var enlargement = 1 + gap * ScaleMultiplier;
        Node.WorldPosition = Node.WorldPosition with { Y = -gap * YMultiplier };
        Node.Scale = new Vector2(usableHeight * enlargement);
    }
}

/// <summary>Hides the bar of the slider on its node while the value is almost 0.</summary>
internal sealed class SliderLowValueHider : Stagelet
{
    private const float LowValue = .02f;

    protected override void Update()
    {
        var slider = Node.Get<Slider>();
        slider?.Bar?.Node.Active = slider.Value > LowValue;
    }
}

/// <summary>Lets an animation clip change the drawing order of its node.</summary>
internal sealed class SortOrderAnimator : Stagelet
{
    public static readonly ClipProperty OrderProperty = new(
        static node => node.Get<SortOrderAnimator>()?.Order ?? 0,
        static (node, value) => { if (node.Get<SortOrderAnimator>() is { } animator) animator.Order = value; });

    public float Order { get; set; }

    protected override void Update() => Node.Order = (int)MathF.Round(Order);
}

/// <summary>Rotates its node counter-clockwise.</summary>
internal sealed class Rotator : Stagelet
{
    public bool RandomStartRotation { get; init; }

    /// <summary>Which speed is used: <see cref="DegreesPerSecond"/> if true, and <see cref="RotationPerSecond"/> if false.</summary>
    public bool Degrees { get; init; } = true;

    public float DegreesPerSecond { get; set; } = 1;

    /// <summary>The speed in full rotations.</summary>
    public float RotationPerSecond { get; set; } = 1;

    protected override void OnEnable()
    {
        if (RandomStartRotation) Node.Rotation += System.Random.Shared.Next(360);
    }

    protected override void Update()
    {
        var speed = Degrees ? DegreesPerSecond : RotationPerSecond * 360;
        Node.Rotation = (Node.Rotation + speed * Stage.Clock.Delta) % 360;
    }
}

/// <summary>A clock for painters of animated pictures. It starts again from 0 before its values lose precision.</summary>
internal sealed class ShaderTime : Stagelet
{
    private const double Period = 32 * Math.PI;

    public static float Time { get; private set; }

    protected override void Update() => Time = (float)(Stage.Clock.UnscaledTime % Period);
}
