using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>What flies when somebody has won: paper in the colours of the stones.</summary>
public static class ConfettiArt
{
    private static readonly Sprite Paper = new(static (canvas, area) =>
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.DrawRoundRect(area, 3, 3, paint);
    });

    /// <summary>Sinks slowly from wherever it begins.</summary>
    public static readonly ParticleStyle Rain = new(Paper)
    {
        Life = new(7, 10),
        Size = new(16, 26),
        Aspect = .55f,
        Speed = new(0, 160),
        Gravity = new(0, -420),
        Drag = 1.6f,
        Spin = new(-120, 120),
        Tumble = new(.4f, 1.3f),
        Colors = [.. Palette.Stones.Select(static color => (Color)color)],
        AlphaOverLife = new(new(0, 1), new(.9f, 1), new(1, 0)),
    };

    /// <summary>Shoots upward out of a point and comes down fluttering.</summary>
    public static readonly ParticleStyle Burst = Rain with
    {
        Life = new(2.2f, 4),
        Speed = new(900, 3400),
        Direction = new(55, 125),
        Gravity = new(0, -900),
        Drag = 2.6f,
        AlphaOverLife = new(new(0, 1), new(.7f, 1), new(1, 0)),
    };
}
