using System.Numerics;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>The path of a captured stone: to the centre between the two pits, a short wait there, and into the store.</summary>
/// <param name="center">This stone's own spot near the centre.</param>
internal sealed class SimplifiedCaptureSequenceAction(ISlots board, Vector2 center, int storeSlot, StoneSpeedConfig speedConfig)
    : StoneActionSequence
{
    protected override IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent) =>
    [
        new StoneMoveToCenter(center, speedConfig.GetEffectiveCaptureToCenterSpeed(), speedConfig.CaptureScaleUpFactor),
        new StoneWaitAction(speedConfig.GetEffectiveCaptureWaitDuration()),
        new StoneMoveToCenterToStore(board, storeSlot, speedConfig),
    ];
}

/// <summary>Flies to the centre. On the way, the stone grows and begins to glow.</summary>
internal sealed class StoneMoveToCenter(Vector2 center, float speed, float targetScale) : StoneEntityAction
{
    private Vector2 _startPosition, _startScale;
    private Travel _travel;

    public override void StartAction(StoneEntityAgent agent)
    {
        _startPosition = agent.Position;
        _startScale = agent.Scale;
        _travel = new(Vector2.Distance(_startPosition, center), speed);
        agent.StoneSkin?.DisableShadow();
        agent.StoneSkin?.SetCaptureGlowAlpha(0);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _travel.Advance(agent.DeltaTime);
        agent.Position = Vector2.Lerp(_startPosition, center, _travel.Progress);
        agent.Scale = _startScale * float.Lerp(1, targetScale, _travel.Progress);
        agent.StoneSkin?.SetCaptureGlowAlpha(_travel.Progress);
    }

    public override bool IsComplete(StoneEntityAgent agent) => _travel.HasArrived;
}

/// <summary>Flies from the centre to the store. The stone is stretched along its path and regains its normal size on arrival.</summary>
internal sealed class StoneMoveToCenterToStore(ISlots board, int storeSlot, StoneSpeedConfig speedConfig) : StoneEntityAction
{
    private const float MaxStretchScale = 1.2f, MinSquashScale = .88f;
    private const float EffectShare = .1f;

    private Vector2 _startPosition, _targetPosition, _startScale;
    private float _startRotation, _flightRotation;
    private Travel _travel;

    public override void StartAction(StoneEntityAgent agent)
    {
        _startPosition = agent.Position;
        _startScale = agent.Scale;
        _startRotation = agent.Rotation;
        _targetPosition = board.ReserveStonePositionOnSlot(storeSlot, agent.EntityId);
        _travel = new(Vector2.Distance(_startPosition, _targetPosition), speedConfig.GetEffectiveCaptureToStoreSpeed());
        _flightRotation = GetFlightRotation(_targetPosition - _startPosition);
        agent.StoneSkin?.DisableShadow();
        agent.StoneSkin?.SetCaptureGlowAlpha(1);
    }

    /// <summary>Returns the rotation with which the stone's upper side points along its path.</summary>
    private float GetFlightRotation(Vector2 path)
    {
        if (path == Vector2.Zero) return _startRotation;
        var angle = float.RadiansToDegrees(MathF.Atan2(path.Y, path.X));
        return angle - 90;
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _travel.Advance(agent.DeltaTime);
        var progress = _travel.Progress;
        agent.Position = Vector2.Lerp(_startPosition, _targetPosition, progress);

        // The stretch builds up over the first tenth of the path and fades over the last.
        var effect = Math.Min(1, Math.Min(progress, 1 - progress) / EffectShare);
        agent.Rotation = _startRotation + MathF.IEEERemainder(_flightRotation - _startRotation, 360) * effect;
        var stretch = Vector2.Lerp(Vector2.One, new(MinSquashScale, MaxStretchScale), effect);
        agent.Scale = stretch * Vector2.Lerp(_startScale, Vector2.One, progress);
        agent.StoneSkin?.SetCaptureGlowAlpha(1 - progress);
    }

    public override bool IsComplete(StoneEntityAgent agent) => _travel.HasArrived;

    public override void EndAction(StoneEntityAgent agent)
    {
        agent.Position = _targetPosition;
        agent.Scale = Vector2.One;
        agent.Rotation = _startRotation;
        agent.StoneSkin?.DisableCaptureGlow();

        // Never report a last stone here. The capture was already reported when the last stone of the sow landed.
        StoneMoveToSlotAction.Land(agent, board.GetSlotAgent(storeSlot), isLastStone: false, speedConfig);
    }
}
