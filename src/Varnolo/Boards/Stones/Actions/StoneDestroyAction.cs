using System.Numerics;
using Varnolo.Core.Utilities;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Makes the stone pulse and vanish after a short random delay.</summary>
public sealed class StoneDestroyAction(SlotAgent slotAgent, StoneSpeedConfig speedConfig) : StoneEntityAction
{
    // The times are in seconds. The action can end before the last one: at the usual speed of a match, the stone vanishes while it shrinks for the first time.
    private static readonly (float Time, float Scale)[] ScaleKeyframes = [(0, 1), (.1f, 1.1f), (.3f, .5f), (.5f, 1.15f), (.6f, 0)];

    private readonly float _duration = speedConfig.GetEffectiveDestroyDuration();
    private readonly float _startDelay = CoreU.CosmeticRandom(0, speedConfig.DestroyMaxStartDelay);
    private Vector2 _startScale;
    private float _elapsedTime;

    private float AnimationTime => _elapsedTime - _startDelay;

    public override void StartAction(StoneEntityAgent agent)
    {
        _startScale = agent.Scale;
        agent.StoneSkin?.DisableShadow();
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _elapsedTime += agent.DeltaTime;
        if (AnimationTime > 0) agent.Scale = _startScale * EvaluateScaleAtTime(Math.Min(AnimationTime, _duration));
    }

    public override bool IsComplete(StoneEntityAgent agent) => AnimationTime >= _duration;

    public override void EndAction(StoneEntityAgent agent)
    {
        slotAgent.UnassignStone(agent.EntityId);
        agent.FlagForRelease = true;
    }

    private static float EvaluateScaleAtTime(float time)
    {
        for (var i = 1; i < ScaleKeyframes.Length; i++)
        {
            var from = ScaleKeyframes[i - 1];
            var to = ScaleKeyframes[i];
            if (time > to.Time) continue;
            var progress = (time - from.Time) / (to.Time - from.Time);
            // Overshoot the next scale like a rubber band, and settle back.
            return Mathfx.Berp(from.Scale, to.Scale, progress);
        }
        return 0;
    }
}
