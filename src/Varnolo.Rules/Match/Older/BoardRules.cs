using Varnolo.Match.Engine;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

public enum BoardStepKind
{
    Sow,
    Capture,
    FreeTurn,

    /// <summary>Stones from the player's store pay for a powerup.</summary>
    Payment,
    Powerup,

    /// <summary>New stones are added to the board: after a tie, through an offer or in a lesson.</summary>
    Stones,
}

/// <summary>One part of a move: the resulting board, and the stones that move.</summary>
public readonly record struct BoardStep(BoardStepKind Kind, BoardState State, Transfer[] Transfers);

/// <summary>How many stones a powerup costs and, for <see cref="PowerupRule.Perk"/>, how many it takes from a pit.</summary>
public readonly record struct PowerupTerms(int Cost, int Count);

/// <summary>Returns whether a player may use a powerup now.</summary>
public delegate bool PowerupPermission(string playerId, string powerupId);

/// <summary>The rules of the older board, used by the players' machines, the referee and the levels.</summary>
public sealed class BoardRules : IBoardRules<BoardState, BoardMove>
{
    public MatchConfig MatchConfig { get; private set; } = new();

    /// <summary>Whether players can capture stones. Some of the first levels turn off captures or free turns.</summary>
    public bool HasCaptures { get; set; } = true;
    public bool HasFreeTurns { get; set; } = true;

    /// <summary>Returns the current terms for a powerup, or null if this match doesn't have it.</summary>
    public Func<string, PowerupTerms?> FindTerms { get; init; } = FindFixedTerms;

    public PowerupPermission HasPowerup { get; init; } = static (_, _) => true;

    /// <summary>
    /// Returns the terms for duels: each powerup has its shipped price, and <see cref="PowerupRule.Perk"/> takes one stone, whatever the players' own
    /// tables say.
    /// </summary>
    public static PowerupTerms? FindFixedTerms(string id) => new PowerupTerms(Cost: BoostPrices.Of(id), Count: 1);

    public void Configure(MatchConfig config) => MatchConfig = config;

    /// <summary>Checks whose turn it is, the slot and the powerup, since moves also come from other machines.</summary>
    public bool IsMoveValid(BoardState state, BoardMove move)
    {
        if (move.PlayerId == null || move.PlayerId != state.ActivePlayerId) return false;
        if (move.SlotIndex is < 0 or >= BoardState.SlotCount) return false;
        var slot = move.GetInitiatingSlot(MatchConfig);
        if (move.IsSow)
        {
            // Moves number the slots from their player's side.
            var isOwnPit = move.SlotIndex < BoardState.PitsPerSide;
            return isOwnPit && state[slot].CountStones() > 0;
        }
        if (PowerupRule.Find(move.PowerupId) is not { } powerup || FindTerms(powerup.Id) is not { } terms) return false;
        return HasPowerup(move.PlayerId, powerup.Id) && CanUse(state.ToCounts(), powerup, terms.Cost, SideOf(move.PlayerId), slot);
    }

    /// <summary>Whether the player can pay for a powerup and it would have an effect on this slot.</summary>
    public static bool CanUse(int[] stones, PowerupRule powerup, int cost, int side, int slot) =>
        stones[BoardRing.StoreOf(side)] >= cost && BoardRing.IsPit(slot) && powerup.IsTarget(stones, side, slot);

    public BoardState ApplyMove(BoardState state, BoardMove move) => Play(state, move) is [.., var last] ? last.State : state;

    public int SideOf(string? playerId) => playerId == MatchConfig.Player1Id ? 0 : 1;

    public string? PlayerAt(int side) => side == 0 ? MatchConfig.Player1Id : MatchConfig.Player2Id;

    /// <summary>Plays a move and returns all its steps, or none if the move is a powerup that can't be used.</summary>
    public List<BoardStep> Play(BoardState state, BoardMove move)
    {
        var side = SideOf(move.PlayerId);
        var start = move.GetInitiatingSlot(MatchConfig);
        return move.IsSow ? Sow(state, move.PlayerId, side, start) : UsePowerup(state, move.PowerupId, side, start);
    }

    /// <summary>Adds stones to the board.</summary>
    /// <param name="stones">The number of stones for each slot.</param>
    /// <param name="names">The kinds of player one's and player two's stones.</param>
    public static BoardStep AddStones(BoardState state, int[] stones, string[] names)
    {
        var slots = state.ToSlots();
        List<Transfer> transfers = [];
        for (var slot = 0; slot < slots.Length; slot++)
        {
            if (stones[slot] <= 0) continue;
            var added = new BallCollection(names[BoardRing.SideOf(slot)], stones[slot]);
            slots[slot] = slots[slot].Plus(new BoardStateSlot(added));
            transfers.Add(new Transfer(Transfer.Nowhere, slot, stones[slot]));
        }
        return new BoardStep(BoardStepKind.Stones, state.With(slots), [.. transfers]);
    }

    /// <summary>
    /// Returns the stones to add after a tie: up to two for each pit, and the same number for opposite pits. They are derived from the board's hash, so that
    /// every machine adds the same ones.
    /// </summary>
    public static int[] GetTieStones(BoardState state)
    {
        const int DigitsPerPit = 4, MaxStones = 2;
        var hash = state.GetHash();
        var stones = new int[BoardState.SlotCount];
        for (var pit = 0; pit < BoardState.PitsPerSide; pit++)
        {
            var digits = hash.Substring(pit * DigitsPerPit, DigitsPerPit);
            var count = Convert.ToInt32(digits, 16) % (MaxStones + 1);
            stones[pit] = count;
            stones[BoardRing.Facing(pit)] = count;
        }
        return stones;
    }

    /// <summary>Always false, because no move ends a game. A <see cref="BoardVerdict"/> does.</summary>
    public bool IsOver(BoardState state) => false;

    public static BoardStep BreakTie(BoardState state, string[] names) => AddStones(state, GetTieStones(state), names);

    private List<BoardStep> Sow(BoardState state, string? player, int side, int start)
    {
        var slots = state.ToSlots();
        var position = start;
        var stonesByKind = slots[start].BallCollections ?? [];
        slots[start] = default;
        List<Transfer> transfers = [];
        foreach (var kind in stonesByKind)
            for (var remaining = kind.Count; remaining > 0; remaining--)
            {
                position = BoardRing.Next(position, side);
                var stone = new BallCollection(kind.StoneName, count: 1);
                slots[position] = slots[position].Plus(new BoardStateSlot(stone));
                transfers.Add(new(start, position, 1));
            }

        // Every sow passes the turn to the opponent. A free turn is a step of its own that passes it back.
        var nextPlayer = state.ActivePlayerId == MatchConfig.Player1Id ? MatchConfig.Player2Id : MatchConfig.Player1Id;
        var after = state.With(slots) with { ActivePlayerId = nextPlayer };
        List<BoardStep> steps = [new(BoardStepKind.Sow, after, [.. transfers])];
        if (HasCaptures && TryCapture(after, side, position) is { } capture) steps.Add(capture);
        var endsInStore = !BoardRing.IsPit(position);
        if (HasFreeTurns && endsInStore)
        {
            // No stones move in this step, but it counts as a change of its own.
            var freeTurn = after with { ActivePlayerId = player, StateUpdateCounter = after.StateUpdateCounter + 1 };
            steps.Add(new BoardStep(BoardStepKind.FreeTurn, freeTurn, []));
        }
        return steps;
    }

    /// <summary>
    /// If a sow ends in one of the player's own empty pits and the opposite pit has stones, these and the last stone go to the player's store.
    /// </summary>
    private static BoardStep? TryCapture(BoardState state, int side, int end)
    {
        if (!BoardRing.Captures(state.ToCounts(), side, end)) return null;
        var facing = BoardRing.Facing(end);
        var store = BoardRing.StoreOf(side);
        var slots = state.ToSlots();
        Transfer[] transfers =
        [
            new(end, store, slots[end].CountStones()),
            new(facing, store, slots[facing].CountStones()),
        ];
        slots[store] = slots[end].Plus(slots[facing].Plus(slots[store]));
        slots[end] = default;
        slots[facing] = default;
        return new(BoardStepKind.Capture, state.With(slots), transfers);
    }

    private List<BoardStep> UsePowerup(BoardState state, string? id, int side, int slot)
    {
        if (PowerupRule.Find(id) is not { } powerup || FindTerms(powerup.Id) is not { } terms) return [];
        if (!CanUse(state.ToCounts(), powerup, terms.Cost, side, slot)) return [];

        Transfer[] price = terms.Cost > 0 ? [new(BoardRing.StoreOf(side), Transfer.Nowhere, terms.Cost)] : [];
        var payment = Move(BoardStepKind.Payment, state, price, slot);
        var effect = powerup.Act(payment.State.ToCounts(), side, slot, terms.Count);
        return [payment, Move(BoardStepKind.Powerup, payment.State, effect, slot)];
    }

    /// <summary>Removes all stones of the transfers before it adds any of them, so that two pits can be swapped.</summary>
    /// <param name="target">The slot on which the powerup is used. New stones are of the same kind as the first ones in it.</param>
    private static BoardStep Move(BoardStepKind kind, BoardState state, Transfer[] transfers, int target)
    {
        var slots = state.ToSlots();
        var newStoneName = slots[target].BallCollections is [var first, ..] ? first.StoneName : BallCollection.Pebble;
        var moved = new BoardStateSlot[transfers.Length];
        for (var i = 0; i < transfers.Length; i++)
        {
            var (from, _, count) = transfers[i];
            if (from == Transfer.Nowhere) moved[i] = new BoardStateSlot(new BallCollection(newStoneName, count));
            else slots[from] = slots[from].Take(count, out moved[i]);
        }
        for (var i = 0; i < transfers.Length; i++)
        {
            var to = transfers[i].To;
            if (to != Transfer.Nowhere) slots[to] = slots[to].Plus(moved[i]);
        }
        return new BoardStep(kind, state.With(slots), transfers);
    }
}
