using System.Numerics;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>
/// Makes a group of stones jiggle and grow around its centre, again and again, until the stone that runs this action gets another one.
/// </summary>
/// <param name="duration">The duration of one repetition, in seconds.</param>
internal sealed class StoneGroupJiggleAction(
        IEnumerable<StoneEntityAgent> stoneAgents, float duration = 2, float scaleMultiplier = 1.12f, float jiggleIntensity = .15f)
    : StoneEntityAction
{
    /// <summary>How long the last stone waits before it joins in, in seconds. The others wait for a part of that, each with a random deviation.</summary>
    private const float MaxStaggerOffset = .3f, MaxStaggerDeviation = .06f;

    /// <summary>The difference between the seeds of two neighbouring stones, so that they don't jiggle alike.</summary>
    private const float SeedStep = 37.2f;

    /// <summary>A stone with its original position and scale.</summary>
    /// <param name="Stagger">How long the stone waits before it joins in, in seconds.</param>
    private sealed record Member(StoneEntityAgent Agent, Vector2 Position, Vector2 Scale, float Stagger, float Seed);

    private readonly StoneEntityAgent[] _stoneAgents = [.. stoneAgents];
    private readonly float _randomSeed = CosmeticRandom(0, 100);
    private Member[] _members = [];
    private Vector2 _groupCenter;
    private float _elapsedTime;

    public override void StartAction(StoneEntityAgent agent)
    {
        _members = [.. _stoneAgents.Select(MakeMember)];
        var positionSum = Vector2.Zero;
        foreach (var member in _members) positionSum += member.Position;
        _groupCenter = positionSum / Math.Max(1, _members.Length);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        foreach (var member in _members)
        {
            if (member.Agent.IsDestroyed) continue;
            var jiggleTime = Math.Max(0, _elapsedTime - member.Stagger);
            var (shift, scale) = Jiggle.At(jiggleTime, duration, scaleMultiplier, jiggleIntensity, member.Seed);
            var offsetFromCenter = (member.Position - _groupCenter) * scale;
            member.Agent.Scale = member.Scale * scale;
            member.Agent.Position = _groupCenter + offsetFromCenter + new Vector2(shift, 0);
        }
    }

    /// <summary>Always false, because the jiggling repeats.</summary>
    public override bool IsComplete(StoneEntityAgent agent) => false;

    public override void EndAction(StoneEntityAgent agent)
    {
        foreach (var member in _members)
        {
            if (member.Agent.IsDestroyed) continue;
            member.Agent.Position = member.Position;
            member.Agent.Scale = member.Scale;
        }
    }

    private Member MakeMember(StoneEntityAgent stone, int index)
    {
        var stagger = CosmeticRandom(-MaxStaggerDeviation, MaxStaggerDeviation) + MaxStaggerOffset * index / _stoneAgents.Length;
        return new Member(stone, stone.Position, stone.Scale, stagger, Seed: _randomSeed + SeedStep * index);
    }
}
