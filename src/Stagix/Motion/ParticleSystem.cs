using System.Numerics;
using SkiaSharp;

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
    public Spread Spin { get; init; }
    public IReadOnlyList<Color> Colors { get; init; } = [Color.White];
    public Vector2 Gravity { get; init; }

    /// <summary>The share of its speed that a particle loses in a second.</summary>
    public float Drag { get; init; }
    public Curve? SizeOverLife { get; init; }
    public Curve? AlphaOverLife { get; init; } = new(new(0, 1), new(.7f, 1), new(1, 0));
}

/// <summary>Many small things that fly and fade. A fixed number lives at most; a stopped system lets the rest live out.</summary>
public sealed class ParticleSystem(ParticleStyle style, int capacity = 128) : Graphic
{
    private struct Particle
    {
        public Vector2 Place, Speed;
        public float Age, Life, Size, Angle, Spin;
        public Color Color;
        public Sprite Sprite;
    }

    private readonly Particle[] _particles = new Particle[capacity];
    private Random _random = new(1);
    private int _count;
    private float _owed;
    private float _playedFor;
    private bool _isEmitting;

    /// <summary>New ones a second while it plays.</summary>
    public float Rate { get; set; }

    /// <summary>Those that come at once when it begins.</summary>
    public int Burst { get; set; }

    /// <summary>How long it emits; 0 for as long as it plays.</summary>
    public float Duration { get; set; }

    public bool PlaysOnEnable { get; set; }

    public bool IsUnscaled { get; set; }

    public bool IsAlive => _isEmitting || _count > 0;

    /// <summary>Pictures that must repeat take the same seed.</summary>
    public void Seed(int seed) => _random = new(seed);

    public void Play()
    {
        (_isEmitting, _playedFor, _owed) = (Rate > 0, 0, 0);
        Emit(Burst);
    }

    public void Stop() => _isEmitting = false;

    public void Clear() => (_count, _isEmitting) = (0, false);

    /// <summary>New ones, anywhere in the node's rectangle.</summary>
    public void Emit(int number)
    {
        var area = Node.Rect;
        for (; number > 0 && _count < _particles.Length; number--)
        {
            var direction = style.Direction.Draw(_random) * MathF.PI / 180;
            _particles[_count++] = new()
            {
                Place = new(area.XMin + area.Width * _random.NextSingle(), area.YMin + area.Height * _random.NextSingle()),
                Speed = new Vector2(MathF.Cos(direction), MathF.Sin(direction)) * style.Speed.Draw(_random),
                Life = style.Life.Draw(_random),
                Size = style.Size.Draw(_random),
                Angle = style.Spin == default ? 0 : 360 * _random.NextSingle(),
                Spin = style.Spin.Draw(_random),
                Color = style.Colors[_random.Next(style.Colors.Count)],
                Sprite = style.Sprites[_random.Next(style.Sprites.Length)],
            };
        }
    }

    protected override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    protected override void OnDisable() => Clear();

    protected override void Update()
    {
        var seconds = Stage.Clock.GetDelta(IsUnscaled);
        if (_isEmitting)
        {
            _owed += Rate * seconds;
            Emit((int)_owed);
            _owed -= (int)_owed;
            _playedFor += seconds;
            if (Duration > 0 && _playedFor >= Duration) Stop();
        }

        var slowing = MathF.Max(0, 1 - style.Drag * seconds);
        for (var i = 0; i < _count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Life)
            {
                _particles[i--] = _particles[--_count];
                continue;
            }
            particle.Speed = particle.Speed * slowing + style.Gravity * seconds;
            particle.Place += particle.Speed * seconds;
            particle.Angle += particle.Spin * seconds;
        }
    }

    protected override void Draw(DrawList list)
    {
        for (var i = 0; i < _count; i++)
        {
            ref readonly var particle = ref _particles[i];
            var share = particle.Age / particle.Life;
            var color = particle.Color * Color;

            // All are painted at the largest size and scaled down, so that they share their images.
            var scale = particle.Size / style.Size.High * (style.SizeOverLife?.Evaluate(share) ?? 1);
            list.Sprite(particle.Sprite, new(style.Size.High, style.Size.High * style.Aspect), particle.Place, particle.Angle, scale, color with { A = color.A * (style.AlphaOverLife?.Evaluate(share) ?? 1) });
        }
    }
}
