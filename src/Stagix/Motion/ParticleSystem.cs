using System.Numerics;

namespace Stagix;

/// <summary>
/// Emits particles that fly and fade, up to a maximum number. They start anywhere in the node's rectangle, which can be a point, a line or an area. When the
/// system is stopped, existing particles live on until their normal end.
/// </summary>
public sealed class ParticleSystem(ParticleStyle style, int capacity = 128) : Graphic
{
    private struct Particle
    {
        public Vector2 Place, Speed;
        public float Age, Life, Size, Angle, Spin, Tumble;
        public Color Color;
        public Sprite Sprite;
    }

    /// <summary>The brightness of a particle's back, relative to its front.</summary>
    private const float BackShade = .72f;

    private readonly Particle[] _particles = new Particle[capacity];
    private Random _random = new(1);
    private int _count;

    /// <summary>The particles that are due but not emitted yet. Less than one after each frame.</summary>
    private float _dueParticles;
    private float _emittingTime;
    private bool _isEmitting;

    /// <summary>The style of new particles. Existing ones keep the size, colour and other values that were drawn for them.</summary>
    public ParticleStyle Style { get; set; } = style;

    /// <summary>The playback speed. 1 is normal.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>A position in the world that all particles reach at the end of their lives, regardless of their initial direction. Null for none.</summary>
    public Vector2? Goal { get; set; }

    /// <summary>The number of new particles per second.</summary>
    public float Rate { get; set; }

    /// <summary>The number of particles that are emitted immediately at the start.</summary>
    public int Burst { get; set; }

    /// <summary>How long the system emits particles, in seconds. If 0, it emits them until it is stopped.</summary>
    public float Duration { get; set; }

    public bool PlaysOnEnable { get; set; }

    public bool IsUnscaled { get; set; }

    public bool IsAlive => IsRunning && (_isEmitting || _count > 0);

    /// <summary>Sets the random seed, to get the same picture every time.</summary>
    public void Seed(int seed) => _random = new(seed);

    public void Play()
    {
        _isEmitting = Rate > 0;
        _emittingTime = 0;
        _dueParticles = 0;
        Emit(Burst);
    }

    public void Stop() => _isEmitting = false;

    public void Clear()
    {
        _count = 0;
        _isEmitting = false;
    }

    /// <summary>Emits particles immediately, as long as there is space for more.</summary>
    public void Emit(int number)
    {
        // Particles may be emitted before their node is on a stage.
        var maxCount = Math.Min(_particles.Length, Node.Stage?.Quality.MaxParticles ?? int.MaxValue);
        var newCount = Math.Min(number, maxCount - _count);
        for (var i = 0; i < newCount; i++)
        {
            _particles[_count] = Create();
            _count++;
        }
    }

    protected override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    protected override void OnDisable() => Clear();

    protected override void Update()
    {
        var seconds = Stage.Clock.GetDelta(IsUnscaled) * Stage.Quality.ParticleSpeed * Speed;
        if (_isEmitting) EmitDue(seconds);
        AgeParticles(seconds);
        MoveParticles(seconds);
    }

    private void EmitDue(float seconds)
    {
        _dueParticles += Rate * Stage.Quality.ParticleRate * seconds;
        var wholeParticles = (int)_dueParticles;
        Emit(wholeParticles);
        _dueParticles -= wholeParticles;
        _emittingTime += seconds;
        if (Duration > 0 && _emittingTime >= Duration) Stop();
    }

    /// <summary>Ages all particles, and removes those whose lives are over.</summary>
    private void AgeParticles(float seconds)
    {
        var i = 0;
        while (i < _count)
        {
            _particles[i].Age += seconds;
            if (_particles[i].Age < _particles[i].Life) i++;
            else
            {
                // The last particle takes this place, and is the next one to age.
                _count--;
                _particles[i] = _particles[_count];
            }
        }
    }

    private void MoveParticles(float seconds)
    {
        Vector2? goal = Goal is { } place ? Vector2.Transform(Node.ToLocal(place), ToParticleSpace) : null;
        var slowing = MathF.Exp(-Style.Drag * seconds);
        foreach (ref var particle in _particles.AsSpan(0, _count))
        {
            particle.Speed = particle.Speed * slowing + Style.Gravity * seconds;
            particle.Place += particle.Speed * seconds;
            particle.Angle += particle.Spin * seconds;
            if (goal == null) continue;
            var remainingLifeBeforeFrame = particle.Life - particle.Age + seconds;
            var shareOfRemainingWay = Math.Min(1, seconds / remainingLifeBeforeFrame);
            particle.Place = Vector2.Lerp(particle.Place, goal.Value, shareOfRemainingWay);
        }
    }

    protected override void Draw(DrawList list)
    {
        if (!Matrix3x2.Invert(ToParticleSpace, out var toNode)) return;
        var turn = Style.LeavesTrail ? -Node.WorldRotation : 0;

        // Paint all particles at the largest size and scale them down, so that they share their images.
        var size = new Vector2(Style.Size.High, Style.Size.High * Style.Aspect);
        foreach (ref readonly var particle in _particles.AsSpan(0, _count))
        {
            var lifeShare = particle.Age / particle.Life;
            var scale = new Vector2(particle.Size / Style.Size.High * (Style.SizeOverLife?.Evaluate(lifeShare) ?? 1));
            var color = Style.EndColor is { } endColor ? Color.Lerp(particle.Color, endColor, lifeShare) : particle.Color;
            if (particle.Tumble != 0)
            {
                // Lifetimes are random, so they also serve as starting angles. Otherwise all particles of a burst would tumble in step.
                var angle = particle.Life + particle.Age * particle.Tumble * MathF.Tau;
                // 1 if the particle faces the player, 0 if only its edge is visible, and −1 if it shows its back.
                var facing = MathF.Cos(angle);
                scale.Y *= facing;
                if (facing < 0) color *= new Color(BackShade, BackShade, BackShade);
            }
            color = color with { A = color.A * (Style.AlphaOverLife?.Evaluate(lifeShare) ?? 1) };
            list.Sprite(particle.Sprite, size, Vector2.Transform(particle.Place, toNode), particle.Angle + turn, scale, color * Color);
        }
    }

    // Converts node pixels to particle space: world space if the particles leave a trail, otherwise the node's own.
    private Matrix3x2 ToParticleSpace => Style.LeavesTrail ? Node.World * Matrix3x2.CreateScale(Canvas.PixelsPerUnit) : Matrix3x2.Identity;

    private Particle Create()
    {
        var direction = Style.Direction.Draw(_random) * MathF.PI / 180;
        var speed = new Vector2(MathF.Cos(direction), MathF.Sin(direction)) * Style.Speed.Draw(_random);
        return new()
        {
            Place = Vector2.Transform(GetRandomPosition(), ToParticleSpace),
            Speed = Vector2.TransformNormal(speed, ToParticleSpace),
            Life = Style.Life.Draw(_random),
            Size = Style.Size.Draw(_random),
            Angle = Style.Spin == default ? 0 : 360 * _random.NextSingle(),
            Spin = Style.Spin.Draw(_random),
            Tumble = Style.Tumble.Draw(_random),
            Color = Style.Colors[_random.Next(Style.Colors.Count)],
            Sprite = Style.Sprites[_random.Next(Style.Sprites.Length)],
        };
    }

    private Vector2 GetRandomPosition()
    {
        var area = Node.Rect;
        if (Style.IsRound)
        {
            var (sin, cos) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
            // Without the square root, the particles would gather in the middle.
            var distance = MathF.Sqrt(_random.NextSingle());
            return area.Center + new Vector2(cos, sin) * distance * area.Size / 2;
        }
        var x = area.XMin + area.Width * _random.NextSingle();
        var y = area.YMin + area.Height * _random.NextSingle();
        return new Vector2(x, y);
    }
}
