using System.Numerics;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Actions;

/// <summary>
/// The way of a sown stone: it rises out of its pit, waits in the air until all others have risen, hops over the
/// slots on its way and drops into its own. In the air the stones keep the places that they had in the pit, so that
/// each can be seen.
/// </summary>
public sealed class StoneSowAction(BoardController board, StoneSpeedConfig speedConfig) : SequenialStoneAction
{
    private const float HeightOffset = 1;
    private const float DropArcHeight = .65f;

    public required int StartSlot { get; init; }

    /// <summary>The slots that it passes, its own at the end.</summary>
    public required IReadOnlyList<int> Path { get; init; }

    /// <summary>The one that travels furthest.</summary>
    public required bool IsLastStone { get; init; }

    /// <summary>How long it waits before it rises.</summary>
    public float IndividualDelay { get; init; }

    /// <summary>How long the last one waits.</summary>
    public float MaxStaggerTime { get; init; }

    protected override IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent)
    {
        var noise = NoiseParameters.WithAmplitude(.012f, 1, 1);
        var placeInPit = agent.Position - board.GetSlotPosition(StartSlot);
        var lift = new Vector2(0, HeightOffset * CosmeticRandom(.9f, 1.1f));

        if (IndividualDelay > 0) yield return new StoneWaitAction(IndividualDelay);
        yield return MoveTo(agent.Position + lift);
        if (MaxStaggerTime > IndividualDelay) yield return new StoneWaitAction(MaxStaggerTime - IndividualDelay);
        foreach (var slot in Path)
            yield return MoveTo(board.GetSlotPosition(slot) + placeInPit + lift + new Vector2(CosmeticRandom(-.05f, .05f), 0));

        var target = Path[^1];
        yield return new StoneArcMoveAction(board.GetSlotAgent(target), IsLastStone, speedConfig)
        {
            TargetPosition = board.ReserveStonePositionOnSlot(target, agent.EntityId),
            Noise = noise,
            Arc = new(DropArcHeight, WobbleAmount: CosmeticRandom(0, .1f)),
        };

        StoneMoveAction MoveTo(Vector2 place) => new(speedConfig) { TargetPosition = place, Noise = noise };
    }

    /// <summary>The slots that a stone passes on its way to the one that it is sown into.</summary>
    public static List<int> CalculateSlotPath(BoardStateData boardState, int startSlot, int slotsToMove, string side)
    {
        List<int> path = new(slotsToMove);
        for (var slot = startSlot; path.Count < slotsToMove;) path.Add(slot = BoardStateOperations.GetNextSownSlot(boardState, slot, side));
        return path;
    }
}
