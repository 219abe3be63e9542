using System.Numerics;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>What every choreography works on: the slots, the stones, and how fast they go in this match.</summary>
internal sealed class StoneTable(ISlots board, StoneEntityAgentPool pool)
{
    private const float DropHeight = 10, DropHeightVariation = 2;

    /// <summary>So much later than the first row the last one leaves.</summary>
    private const float RowsSeconds = .08f;

    public ISlots Board => board;

    public StoneSpeedConfig Speed { get; set; } = StoneSpeedConfig.Usual;

    /// <summary>
    /// The agents of these stones, lifted above all others in the order in which they lie on each other. A stone without
    /// one is left to the board's repair.
    /// </summary>
    public List<(int Index, StoneEntityAgent Agent)> TakeAgents(IReadOnlyList<string> stoneIds)
    {
        List<(int Index, StoneEntityAgent Agent)> taken = new(stoneIds.Count);
        for (var i = 0; i < stoneIds.Count; i++)
        {
            if (pool.GetAgent(stoneIds[i]) is { } agent) taken.Add((i, agent));
            else Log.Error($"Agent not found for stone ID: {stoneIds[i]}");
        }
        foreach (var (_, agent) in taken.OrderBy(static one => one.Agent.Node.SiblingIndex)) agent.Node.SiblingIndex = int.MaxValue;
        return taken;
    }

    /// <summary>
    /// Lets all stones rise away, row by row, and answers how many seconds that takes. The slots have forgotten theirs
    /// already when a round begins.
    /// </summary>
    public float Clear()
    {
        if (pool.ActiveAgents.Count == 0) return 0;
        var top = pool.ActiveAgents.Max(static agent => agent.Position.Y);
        var foot = pool.ActiveAgents.Min(static agent => agent.Position.Y);
        foreach (var agent in pool.ActiveAgents) agent.SetAction(new StoneLeaveAction(top > foot ? RowsSeconds * (top - agent.Position.Y) / (top - foot) : 0));
        return RowsSeconds + StoneLeaveAction.Seconds;
    }

    /// <summary>Lets the stones of a slot fall into it from above.</summary>
    /// <param name="delay">So many seconds later they come.</param>
    public void PopulateSlot(int slotIndex, SlotData slot, float delay = 0)
    {
        if (!slot.TryGetStoneEntities(out var stones)) return;
        foreach (var agent in pool.PullAgents(stones, slotIndex))
        {
            var spot = board.ReserveStonePositionOnSlot(slotIndex, agent.EntityId);
            var speed = Speed.GetEffectiveQuickRemovalSpeed();
            agent.SetAction(new StoneSpawnAction(board.GetSlotAgent(slotIndex), Speed)
            {
                StartPosition = spot + new Vector2(0, DropHeight + CosmeticRandom(0, DropHeightVariation) + speed * delay),
                TargetPosition = spot,
                Speed = speed,
            });
        }
    }

    public void PopulateSlots(BoardStateData stones, float delay = 0)
    {
        for (var i = 0; i < stones.Slots.Length; i++) PopulateSlot(i, stones.Slots[i], delay);
    }

    /// <summary>Lets stones fly into another slot, each in its own arc.</summary>
    public void Throw(IReadOnlyList<string> stoneIds, int targetSlot, Func<ArcParameters> arc, float noise, bool isLastStone = false)
    {
        foreach (var (_, agent) in TakeAgents(stoneIds))
            agent.SetAction(new StoneArcMoveAction(board.GetSlotAgent(targetSlot), isLastStone, Speed)
            {
                TargetPosition = board.ReserveStonePositionOnSlot(targetSlot, agent.EntityId),
                Arc = arc(),
                Noise = NoiseParameters.WithAmplitude(noise),
                Speed = Speed.GetRandomBoostSpeed(),
            });
    }
}
