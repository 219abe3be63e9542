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
    public RandomRange Life { get; init; } = 1;
    public RandomRange Size { get; init; } = 20;

    /// <summary>Height as a share of the width.</summary>
    public float Aspect { get; init; } = 1;
    public RandomRange Speed { get; init; } = 200;

    /// <summary>The direction in which they fly. 90 is up.</summary>
    public RandomRange Direction { get; init; } = new(0, 360);

    /// <summary>In degrees per second. Spinning particles also start at a random angle.</summary>
    public RandomRange Spin { get; init; }

    /// <summary>How many times per second they turn over, like paper in the air. Their backs are slightly darker.</summary>
    public RandomRange Tumble { get; init; }
    public IReadOnlyList<Color> Colors { get; init; } = [Color.White];

    /// <summary>The colour that all of them have at the end, or null to keep their own.</summary>
    public Color? EndColor { get; init; }
    public Vector2 Gravity { get; init; }

    /// <summary>The air resistance. At 1, a third of the speed is left after a second.</summary>
    public float Drag { get; init; }
    public Curve? SizeOverLife { get; init; }
    public Curve? AlphaOverLife { get; init; } = new(new(0, 1), new(.7f, 1), new(1, 0));

    /// <summary>Whether they start in the ellipse inside the node's rectangle, rather than in all of it.</summary>
    public bool IsRound { get; init; }

    /// <summary>Whether they keep their position in the world when the node moves.</summary>
    public bool LeavesTrail { get; init; }
}
