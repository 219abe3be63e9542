using System.Numerics;

namespace Stagix;

/// <summary>A number between two others, drawn anew each time.</summary>
public readonly record struct Spread(float Low, float High)
{
    public static implicit operator Spread(float value) => new(value, value);

    internal float Draw(Random random) => Low + (High - Low) * random.NextSingle();
}

/// <summary>What all particles of a kind have in common. Lengths are canvas pixels, angles degrees.</summary>
public sealed record ParticleStyle(params Sprite[] Sprites)
{
    public Spread Life { get; init; } = 1;
    public Spread Size { get; init; } = 20;

    /// <summary>Height as a share of the width.</summary>
    public float Aspect { get; init; } = 1;
    public Spread Speed { get; init; } = 200;

    /// <summary>Where they fly to; 90 is upward.</summary>
    public Spread Direction { get; init; } = new(0, 360);

    /// <summary>Degrees a second. What spins also begins at any angle.</summary>
    public Spread Spin { get; init; }

    /// <summary>How often a second they turn over, like paper in the air; their backs are a little darker.</summary>
    public Spread Tumble { get; init; }
    public IReadOnlyList<Color> Colors { get; init; } = [Color.White];

    /// <summary>What every colour has become by the end.</summary>
    public Color? EndColor { get; init; }
    public Vector2 Gravity { get; init; }

    /// <summary>How strongly the air holds them back: with 1, a third of the speed is left after a second.</summary>
    public float Drag { get; init; }
    public Curve? SizeOverLife { get; init; }
    public Curve? AlphaOverLife { get; init; } = new(new(0, 1), new(.7f, 1), new(1, 0));

    /// <summary>They come from the ellipse in the node's rectangle instead of all of it.</summary>
    public bool IsRound { get; init; }

    /// <summary>They stay where they are in the world when the node moves on.</summary>
    public bool LeavesTrail { get; init; }
}
