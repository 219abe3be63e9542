using System.Numerics;
using Stagix;

namespace Varnolo.Boards.Effects;

/// <summary>An effect that plays once. It's complete when all its particles and clips have finished, or after a time limit.</summary>
public sealed class VFXAgent : Stagelet
{
    private const float MaxSeconds = 5;

    // Clips and particles only start after a few frames. Until then, the effect doesn't count as complete.
    private const int GraceFrames = 3;

    private ParticleSystem[] _particleSystems = [];
    private ClipPlayer[] _animations = [];
    private int _frameCount;
    private float _age;

    public bool IsComplete { get; private set; }

    /// <summary>Starts an effect as a child of a node.</summary>
    /// <param name="place">In scene units.</param>
    public static VFXAgent Play(Stagemold mold, Stagenode parent, Vector2 place)
    {
        var node = mold.Instantiate();
        var agent = new VFXAgent();
        node.Add(agent);
        parent.Add(node);
        node.AnchoredPosition = place * Canvas.PixelsPerUnit;
        return agent;
    }

    protected override void Awake()
    {
        _particleSystems = [.. Node.AllBelow<ParticleSystem>(onlyActive: false)];
        _animations = [.. Node.AllBelow<ClipPlayer>(onlyActive: false)];
    }

    protected override void Update()
    {
        _age += Stage.Clock.Delta;
        _frameCount++;
        if (IsComplete || _frameCount <= GraceFrames) return;
        var isPlaying = Array.Exists(_particleSystems, static system => system.IsAlive) || Array.Exists(_animations, static animation => animation.IsPlaying);
        IsComplete = !isPlaying || _age >= MaxSeconds;
    }
}
