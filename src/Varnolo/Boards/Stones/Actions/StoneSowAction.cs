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
    private const float HeightOffset = 1;
    private const float DropArcHeight = .65f, LeapArcHeight = 1;
    private const float MaxLeapSeconds = .36f;

    // The heights of the stone along the parts of its path: 0 is on the board, 1 in the air.
    private static readonly Curve Aloft = Curve.Through((0, 1));
    private static readonly Curve Drop = Curve.Through((0, 1), (.5f, 1), (1, 0));
    private static readonly Curve Leap = Curve.Through((0, 0), (.25f, 1), (.65f, 1), (1, 0));

    public required int StartSlot { get; init; }

    /// <summary>The slots that the stone passes. The last one is its target.</summary>
    public required IReadOnlyList<int> Path { get; init; }

    /// <summary>Whether this is the stone that travels furthest.</summary>
    public required bool IsLastStone { get; init; }

    /// <summary>The delay before this stone rises.</summary>
    public float IndividualDelay { get; init; }

    /// <summary>The delay before the last stone rises.</summary>
    public float MaxStaggerTime { get; init; }

    protected override IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent)
    {
        var noise = NoiseParameters.WithAmplitude(.012f, frequencyX: 1, frequencyY: 1);
        var isSingleStone = IsLastStone && Path.Count == 1;
        if (!isSingleStone)
        {
            var placeInPit = agent.Position - board.GetSlotPosition(StartSlot);
            var lift = new Vector2(0, HeightOffset * CosmeticRandom(.9f, 1.1f));
            if (IndividualDelay > 0) yield return new StoneWaitAction(IndividualDelay);
            yield return MoveTo(agent.Position + lift, Curve.EaseOut);
            var secondsUntilLastRises = MaxStaggerTime - IndividualDelay;
            if (secondsUntilLastRises > 0) yield return new StoneWaitAction(secondsUntilLastRises);
            for (var i = 0; i < Path.Count - 1; i++)
            {
                var sway = new Vector2(CosmeticRandom(-.05f, .05f), 0);
                yield return MoveTo(board.GetSlotPosition(Path[i]) + placeInPit + lift + sway, Aloft);
            }
        }

        var target = Path[^1];
        yield return new StoneArcMoveAction(board.GetSlotAgent(target), IsLastStone, speedConfig)
        {
            TargetPosition = board.ReserveStonePositionOnSlot(target, agent.EntityId),
            Noise = noise,
            Height = isSingleStone ? Leap : Drop,
            Arc = isSingleStone ? new ArcParameters(LeapArcHeight) : new ArcParameters(DropArcHeight, WobbleAmount: CosmeticRandom(0, .1f)),
            MaxFlightSeconds = isSingleStone ? MaxLeapSeconds : float.PositiveInfinity,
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
