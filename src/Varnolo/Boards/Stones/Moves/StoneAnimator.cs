using System.Numerics;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>Gives all move animations access to the slots, the stones and their speed in this match.</summary>
internal sealed class StoneAnimator(ISlots board, StoneEntityAgentPool pool)
{
    private const float DropHeight = 10, DropHeightVariation = 2;

    /// <summary>The delay between the first and the last row leaving the board, in seconds.</summary>
    private const float MaxRowDelay = .08f;

    public ISlots Board => board;

    public StoneSpeedConfig Speed { get; set; } = StoneSpeedConfig.Standard;

    /// <summary>
    /// Returns the agents of these stones and draws them above all others, keeping their order. Stones without an agent
    /// are skipped; the check after the move restores them.
    /// </summary>
    public List<(int Index, StoneEntityAgent Agent)> TakeAgents(IReadOnlyList<string> stoneIds)
    {
        List<(int Index, StoneEntityAgent Agent)> agents = new(stoneIds.Count);
        for (var i = 0; i < stoneIds.Count; i++)
        {
            if (pool.GetAgent(stoneIds[i]) is { } agent) agents.Add((i, agent));
            else Log.Error($"Agent not found for stone ID: {stoneIds[i]}");
        }
        foreach (var (_, agent) in agents.OrderBy(static entry => entry.Agent.Node.SiblingIndex)) agent.Node.SiblingIndex = int.MaxValue;
        return agents;
    }

    /// <summary>
    /// Makes all stones rise and disappear, row by row, and returns how long that takes in seconds. Their slots have already released them, because
    /// <see cref="BoardController"/> handles the new round first.
    /// </summary>
    public float Clear()
    {
        if (pool.ActiveAgents.Count == 0) return 0;
        var top = pool.ActiveAgents.Max(static agent => agent.Position.Y);
        var height = top - pool.ActiveAgents.Min(static agent => agent.Position.Y);
        foreach (var agent in pool.ActiveAgents)
        {
            var delay = height > 0 ? MaxRowDelay * (top - agent.Position.Y) / height : 0;
            agent.SetAction(new StoneLeaveAction(delay));
        }
        return MaxRowDelay + StoneLeaveAction.Seconds;
    }

    /// <summary>Makes the stones of a slot fall into it from above.</summary>
    /// <param name="delay">In seconds.</param>
    public void PopulateSlot(int slotIndex, SlotData slot, float delay = 0)
    {
        if (!slot.TryGetStoneEntities(out var stones)) return;
        // Stones fall from so high that they would need more than a second at the usual speed for new stones.
        var fallSpeed = Speed.GetEffectiveQuickRemovalSpeed();
        foreach (var agent in pool.PullAgents(stones, slotIndex))
        {
            var spot = board.ReserveStonePositionOnSlot(slotIndex, agent.EntityId);
            // A delayed stone starts higher up, so that it arrives later.
            var height = DropHeight + CosmeticRandom(0, DropHeightVariation) + fallSpeed * delay;
            agent.SetAction(new StoneSpawnAction(board.GetSlotAgent(slotIndex), Speed)
            {
                StartPosition = spot + new Vector2(0, height),
                TargetPosition = spot,
                Speed = fallSpeed,
            });
        }
    }

    public void PopulateSlots(BoardStateData stones, float delay = 0)
    {
        for (var i = 0; i < stones.Slots.Length; i++) PopulateSlot(i, stones.Slots[i], delay);
    }

    /// <summary>Makes stones fly into another slot, each in its own arc.</summary>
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
