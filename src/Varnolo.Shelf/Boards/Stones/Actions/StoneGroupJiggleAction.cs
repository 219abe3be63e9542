using System.Numerics;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Makes a group of stones jiggle and grow around its centre. One of the stones drives the animation.</summary>
internal sealed class StoneGroupJiggleAction(
        IEnumerable<StoneEntityAgent> stoneAgents, float duration = 2, float scaleMultiplier = 1.12f, float jiggleIntensity = .15f)
    : StoneEntityAction
{
    private const float MaxStaggerOffset = .3f;

    private sealed record Member(StoneEntityAgent Agent, Vector2 Position, Vector2 Scale, float Stagger, float Seed);

    private readonly StoneEntityAgent[] _stoneAgents = [.. stoneAgents];
    private readonly float _randomSeed = CosmeticRandom(0, 100);
    private Member[] _members = [];
    private Vector2 _groupCenter;
    private float _elapsedTime;

    public override void StartAction(StoneEntityAgent agent)
    {
        _members = [.. _stoneAgents.Select((stone, i) => new Member(stone, stone.Position, stone.Scale,
            CosmeticRandom(-.06f, .06f) + MaxStaggerOffset * i / _stoneAgents.Length, _randomSeed + 37.2f * i))];
        _groupCenter = _members.Aggregate(Vector2.Zero, static (sum, member) => sum + member.Position) / Math.Max(1, _members.Length);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        foreach (var member in _members)
        {
            if (member.Agent.IsDestroyed) continue;
            var (shift, scale) = Jiggle.At(Math.Max(0, _elapsedTime - member.Stagger), duration, scaleMultiplier, jiggleIntensity, member.Seed);
            member.Agent.Scale = member.Scale * scale;
            member.Agent.Position = _groupCenter + (member.Position - _groupCenter) * scale + new Vector2(shift, 0);
        }
    }

    public override bool IsComplete(StoneEntityAgent agent) => false;

    public override void EndAction(StoneEntityAgent agent)
    {
        foreach (var member in _members)
            if (!member.Agent.IsDestroyed)
            {
                member.Agent.Position = member.Position;
                member.Agent.Scale = member.Scale;
            }
    }
}
