using System.Numerics;
using Stagix;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>
/// The path of a sown stone: it rises out of its pit, waits in the air until all others have risen, hops over the slots on its way and drops into its spot. In
/// the air, the stones keep their arrangement from the pit, so that each one stays visible. A single stone jumps straight to the next slot.
/// </summary>
internal sealed class StoneSowAction(ISlots board, StoneSpeedConfig speedConfig) : StoneActionSequence
{
    /// <summary>How far up the screen a stone rises, in scene units.</summary>
    private const float HeightOffset = 1;

    private const float DropArcHeight = .65f, LeapArcHeight = 1;
    private const float MaxLeapSeconds = .36f;

    // The distance to the board along each part of the path, from 0 on the board to 1 in the air. It determines the stone's size and shadow.
    private static readonly Curve Aloft = Curve.Through((0, 1));
    private static readonly Curve Drop = Curve.Through((0, 1), (.5f, 1), (1, 0));
    private static readonly Curve Leap = Curve.Through((0, 0), (.25f, 1), (.65f, 1), (1, 0));

    public required int StartSlot { get; init; }

    /// <summary>The slots that the stone passes. The last one is its target.</summary>
    public required IReadOnlyList<int> Path { get; init; }

    /// <summary>Whether this is the stone that travels furthest.</summary>
    public required bool IsLastStone { get; init; }

    /// <summary>When this stone rises, in seconds after the first one.</summary>
    public float IndividualDelay { get; init; }

    /// <summary>The longest <see cref="IndividualDelay"/> of all stones. Until then, the others wait in the air.</summary>
    public float MaxStaggerTime { get; init; }

    private int Target => Path[^1];

    protected override IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent)
    {
        var noise = NoiseParameters.WithAmplitude(.012f, frequencyX: 1, frequencyY: 1);
        var isOnlyStone = IsLastStone && Path.Count == 1;
        return isOnlyStone ? [LeapToTarget(agent, noise)] : TravelWithOthers(agent, noise);
    }

    private StoneArcMoveAction LeapToTarget(StoneEntityAgent agent, NoiseParameters noise) => new(board.GetSlotAgent(Target), IsLastStone, speedConfig)
    {
        TargetPosition = board.ReserveStonePositionOnSlot(Target, agent.EntityId),
        Noise = noise,
        Height = Leap,
        Arc = new ArcParameters(LeapArcHeight),
        MaxFlightSeconds = MaxLeapSeconds,
    };

    private IEnumerable<StoneEntityAction> TravelWithOthers(StoneEntityAgent agent, NoiseParameters noise)
    {
        var placeInPit = agent.Position - board.GetSlotPosition(StartSlot);
        var rise = new Vector2(0, HeightOffset * CosmeticRandom(.9f, 1.1f));
        if (IndividualDelay > 0) yield return new StoneWaitAction(IndividualDelay);
        yield return MoveTo(agent.Position + rise, Curve.EaseOut);
        var secondsUntilLastRises = MaxStaggerTime - IndividualDelay;
        if (secondsUntilLastRises > 0) yield return new StoneWaitAction(secondsUntilLastRises);
        foreach (var slot in Path.SkipLast(1))
        {
            var sway = new Vector2(CosmeticRandom(-.05f, .05f), 0);
            yield return MoveTo(board.GetSlotPosition(slot) + placeInPit + rise + sway, Aloft);
        }
        yield return new StoneArcMoveAction(board.GetSlotAgent(Target), IsLastStone, speedConfig)
        {
            TargetPosition = board.ReserveStonePositionOnSlot(Target, agent.EntityId),
            Noise = noise,
            Height = Drop,
            Arc = new ArcParameters(DropArcHeight, WobbleAmount: CosmeticRandom(0, .1f)),
        };

        StoneMoveAction MoveTo(Vector2 place, Curve height) => new(speedConfig) { TargetPosition = place, Noise = noise, Height = height };
    }

    /// <summary>Returns the slots that a stone passes after leaving its pit, up to and including its target.</summary>
    public static List<int> CalculateSlotPath(BoardStateData boardState, int startSlot, int slotsToMove, string side)
    {
        List<int> path = new(slotsToMove);
        var slot = startSlot;
        while (path.Count < slotsToMove)
        {
            slot = BoardStateOperations.GetNextSownSlot(boardState, slot, side);
            path.Add(slot);
        }
        return path;
    }
}
