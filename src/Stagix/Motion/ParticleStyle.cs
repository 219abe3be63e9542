using System.Numerics;

namespace Stagix;

/// <summary>A range from which a new random number is drawn each time.</summary>
public readonly record struct RandomRange(float Low, float High)
{
    public static implicit operator RandomRange(float value) => new(value, value);

    internal float Draw(Random random) => Low + (High - Low) * random.NextSingle();
}

/// <summary>The properties that particles of one kind share. Lengths are in canvas pixels, angles in degrees.</summary>
public sealed record ParticleStyle(params Sprite[] Sprites)
{
    /// <summary>How long a particle lives, in seconds.</summary>
    public RandomRange Life { get; init; } = 1;

    /// <summary>The width of a particle.</summary>
    public RandomRange Size { get; init; } = 20;

    /// <summary>The height of a particle, as a multiple of its width.</summary>
    public float Aspect { get; init; } = 1;

    public RandomRange Speed { get; init; } = 200;

    /// <summary>The direction in which the particles fly. 90 is up.</summary>
    public RandomRange Direction { get; init; } = new(0, 360);

    /// <summary>The rotation in degrees per second. Spinning particles also start at a random angle.</summary>
    public RandomRange Spin { get; init; }

    /// <summary>How many times per second the particles turn over, like falling paper. Their backs are slightly darker.</summary>
    public RandomRange Tumble { get; init; }

    public IReadOnlyList<Color> Colors { get; init; } = [Color.White];

    /// <summary>The colour that all particles fade to at the end of their lives, or null to keep their own.</summary>
    public Color? EndColor { get; init; }

    public Vector2 Gravity { get; init; }

    /// <summary>The air resistance. At 1, about a third of the speed is left after a second.</summary>
    public float Drag { get; init; }

    /// <summary>The factor for a particle's size, from 0 at the beginning of its life to 1 at the end.</summary>
    public Curve? SizeOverLife { get; init; }

    /// <summary>The opacity, from 0 at the beginning of a particle's life to 1 at the end. By default, particles fade during the last third.</summary>
    public Curve? AlphaOverLife { get; init; } = new(CurveKey.At(0, 1), CurveKey.At(.7f, 1), CurveKey.At(1, 0));

    /// <summary>Whether particles start in the largest ellipse inside the node's rectangle, rather than anywhere in the rectangle.</summary>
    public bool IsRound { get; init; }

    /// <summary>Whether particles stay where they are in the world when the node moves.</summary>
    public bool LeavesTrail { get; init; }
}
