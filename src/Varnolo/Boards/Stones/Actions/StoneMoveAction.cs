/*
 * Flies stones along a path whose measured length and speed determine the flight time. StartAction
 * records the start and creates the travel, then Execute advances it and places the stone at the
 * resulting progress. Derived actions shape the path through PlaceAt and MeasurePath, and prepare
 * their start, target or speed before the base StartAction measures it. Flights into a slot finish
 * in Land, which counts the stone and hands it to a bounce, while a despawning stone gives up its
 * spot and is flagged for release.
 */
using System.Numerics;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>Flies straight to a position at constant speed.</summary>
public class StoneMoveAction(StoneSpeedConfig speedConfig) : StoneEntityAction
{
    private const float ArrivalThreshold = .01f;

    private Travel _travel;

    /// <summary>
    /// Needed before StartAction, because the path is measured up to this point.
    /// </summary>
    public Vector2 TargetPosition { get; set; }

    /// <summary>In scene units per second.</summary>
    public float Speed { get; set; } = speedConfig.GetEffectiveSowSpeed();

    /// <summary>
    /// The default has zero amplitudes, which leave the path unchanged.
    /// </summary>
    public NoiseParameters Noise { get; set; }

    /// <summary>The height along the path: 0 is on the board, 1 in the air. If null, the stone has no shadow.</summary>
    public Curve? Height { get; init; }

    protected StoneSpeedConfig SpeedConfig { get; } = speedConfig;

    protected Vector2 Start { get; private set; }

    protected float Progress => _travel.Progress;

    public override void StartAction(StoneEntityAgent agent)
    {
        Start = agent.Position;
        // Start has to be set by now, since MeasurePath reads it. Changing Speed later doesn't
        // affect the flight.
        SetOff(Speed);
        if (Height == null) agent.StoneSkin?.DisableShadow();
        agent.StoneSkin?.DisableCaptureGlow();
    }

    public override void Execute(StoneEntityAgent agent)
    {
        _travel.Advance(agent.DeltaTime);
        agent.Position = StoneActionHelper.ApplyNoise(PlaceAt(Progress), Progress, Noise);
        if (Height != null) StoneActionHelper.ShowHeightBySizeAndShadow(agent, Height.Evaluate(Progress));
    }

    /// <summary>
    /// A stone that is already within .01 units of its target finishes even if the travel has some
    /// way left.
    /// </summary>
    public override bool IsComplete(StoneEntityAgent agent) =>
        _travel.HasArrived || Vector2.Distance(agent.Position, TargetPosition) < ArrivalThreshold;

    protected void SetOff(float speed) => _travel = new(MeasurePath(), speed);

    protected virtual float MeasurePath() => Vector2.Distance(Start, TargetPosition);

    /// <summary>
    /// An override that changes the path's length needs a matching MeasurePath, or the stone won't
    /// keep to its speed.
    /// </summary>
    protected virtual Vector2 PlaceAt(float progress) => Vector2.Lerp(Start, TargetPosition, progress);
}

/// <summary>Flies to the stone's reserved spot in a slot and bounces there.</summary>
internal class StoneMoveToSlotAction(SlotAgent slotAgent, bool isLastStone, StoneSpeedConfig speedConfig) : StoneMoveAction(speedConfig)
{
    /// <summary>Whether the stone keeps aiming at the slot if the slot moves.</summary>
    protected virtual bool FollowsSlot => true;

    public override void Execute(StoneEntityAgent agent)
    {
        // The path isn't measured again, so if the slot moves, the flight time stays the same and
        // the stone's speed changes instead. Without a reservation, the stone heads for the slot's
        // centre.
        if (FollowsSlot) TargetPosition = slotAgent.GetStonePosition(agent.EntityId);
        base.Execute(agent);
    }

    public override void EndAction(StoneEntityAgent agent)
    {
        // The curve's last value may not be 0, so size and shadow are put back on the board before
        // the bounce.
        if (Height != null) StoneActionHelper.ShowHeightBySizeAndShadow(agent, 0);
        Land(agent, slotAgent, isLastStone, SpeedConfig);
    }

    internal static void Land(StoneEntityAgent agent, SlotAgent slot, bool isLastStone, StoneSpeedConfig speedConfig)
    {
        // Comes before the bounce, which fires the landing event, so that the slot already counts
        // the stone by then.
        slot.AssignStone(agent.EntityId);
        agent.StoneSkin?.EnableLandingVFX();
        agent.SetAction(new StoneBounceAction(slot.SlotIndex, isLastStone, speedConfig));
    }
}

/// <summary>Flies into a slot in an arc. The target is fixed at the start.</summary>
internal sealed class StoneArcMoveAction : StoneMoveToSlotAction
{
    private const int ArcLengthSegments = 10;

    public StoneArcMoveAction(SlotAgent slotAgent, bool isLastStone, StoneSpeedConfig speedConfig) : base(slotAgent, isLastStone, speedConfig) =>
        Speed = speedConfig.GetEffectiveArcMoveSpeed();

    public ArcParameters Arc { get; set; } = new(1);

    /// <summary>The maximum flight time in seconds, whatever the distance.</summary>
    public float MaxFlightSeconds { get; init; } = float.PositiveInfinity;

    protected override bool FollowsSlot => false;

    public override void StartAction(StoneEntityAgent agent)
    {
        base.StartAction(agent);
        // Raises the speed if the flight would take too long: a path of 6 units at speed 5 with a
        // limit of 1 second is flown at speed 6. With the infinite default, the condition is never
        // met.
        if (MeasurePath() > Speed * MaxFlightSeconds) SetOff(MeasurePath() / MaxFlightSeconds);
    }

    protected override Vector2 PlaceAt(float progress) => StoneActionHelper.ApplyArc(Start, TargetPosition, progress, Arc);

    /// <summary>
    /// Adds up ten straight pieces between points on the arc, which comes close to its true length.
    /// A flat arc needs only the direct distance.
    /// </summary>
    protected override float MeasurePath()
    {
        if (Arc.Height == 0) return base.MeasurePath();
        var length = 0f;
        var last = Start;
        for (var i = 1; i <= ArcLengthSegments; i++)
        {
            var next = PlaceAt(i / (float)ArcLengthSegments);
            length += Vector2.Distance(last, next);
            last = next;
        }
        return length;
    }
}

/// <summary>Falls into a slot from high above.</summary>
internal sealed class StoneSpawnAction : StoneMoveToSlotAction
{
    public StoneSpawnAction(SlotAgent slotAgent, StoneSpeedConfig speedConfig) : base(slotAgent, isLastStone: false, speedConfig) =>
        Speed = speedConfig.GetEffectiveSpawnSpeed();

    public required Vector2 StartPosition { get; init; }

    public override void StartAction(StoneEntityAgent agent)
    {
        // The base takes the agent's position as the start of the path, so the stone must be moved
        // there first.
        agent.Position = StartPosition;
        agent.StoneSkin?.DisableLandingVFX();
        Noise = NoiseParameters.WithAmplitude(.012f);
        base.StartAction(agent);
    }
}

/// <summary>Rises out of its slot, shrinks to nothing and returns to the pool.</summary>
public sealed class StoneDespawnAction(SlotAgent slotAgent, StoneSpeedConfig speedConfig) : StoneMoveAction(speedConfig)
{
    private const float Rise = 4;

    private Vector2 _startScale;

    public override void StartAction(StoneEntityAgent agent)
    {
        _startScale = agent.Scale;
        TargetPosition = agent.Position + new Vector2(0, Rise);
        Speed = SpeedConfig.GetEffectiveDespawnSpeed();
        Noise = NoiseParameters.WithAmplitude(.012f);
        base.StartAction(agent);
    }

    public override void Execute(StoneEntityAgent agent)
    {
        base.Execute(agent);
        // Follows the base call, which also sets the scale if there is a height curve. Halfway up,
        // the stone has half its initial size.
        agent.Scale = _startScale * (1 - Progress);
    }

    public override void EndAction(StoneEntityAgent agent)
    {
        agent.FlagForRelease = true;
        // Until now the stone kept its reservation, so it still counted towards the slot while
        // rising.
        slotAgent.UnassignStone(agent.EntityId);
    }
}
