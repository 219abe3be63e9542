using Varnolo.Boards;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Boards.Stones.Moves;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>
/// The stones of the older board on the screen. Each has an identity here, while the game's state only counts them. If the two
/// differ, the state is right.
/// </summary>
/// <param name="rotate">Converts a slot of the state into the one on the screen. The same function converts it back.</param>
internal sealed class ShownStones(BoardSkin skin, StoneEntityAgentPool pool, Func<int, int> rotate)
{
    private readonly StoneAnimator _animator = new(skin, pool);

    /// <summary>The stones after the current animation, in slots as numbered on the screen.</summary>
    private BoardStateData _stones = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));

    /// <summary>Clears the board and shows the stones of a new round.</summary>
    public void LayOut(BoardState state)
    {
        _stones = CreateStones(state);
        skin.ReleaseAllStoneAgents();
        var secondsToClear = _animator.Clear();
        _animator.PopulateSlots(_stones, delay: secondsToClear);
    }

    /// <param name="pit">As numbered on the screen.</param>
    public void Sow(int pit)
    {
        _stones = SequentialDistribution.Execute(_stones, pit, _stones.Slots[pit].BoardSide);
        var sow = new Move(MoveType.Sow, new SowMoveData { SlotIndex = pit });
        SowMove.Show(_animator, new ProcessedMove(sow, _stones));
    }

    /// <param name="landing">Moves the last stone of the sow to the store.</param>
    /// <param name="opposite">Moves the captured stones to the store.</param>
    public void Capture(Transfer landing, Transfer opposite)
    {
        var capture = new CaptureMoveData
        {
            LandingSlotIndex = rotate(landing.From),
            OppositeSlotIndex = rotate(opposite.From),
            StoreSlotIndex = rotate(landing.To),
        };
        var side = _stones.Slots[capture.LandingSlotIndex].BoardSide;
        _stones = MoveAllStonesToStore.Execute(_stones, capture.LandingSlotIndex, side);
        _stones = MoveAllStonesToStore.Execute(_stones, capture.OppositeSlotIndex, side);
        CaptureMove.Show(_animator, new ProcessedMove(new Move(MoveType.Capture, capture), _stones));
    }

    /// <summary>Moves, adds or removes stones. All moving stones leave their slots before any arrive, as in <see cref="BoardRules"/>.</summary>
    public void Move(BoardStep step)
    {
        var transfers = step.Transfers;
        var movedStones = Apply(transfers);
        for (var i = 0; i < transfers.Length; i++)
            if (transfers[i].From != Transfer.Nowhere)
                skin.GetSlotAgent(rotate(transfers[i].From)).UnassignStones(movedStones[i].Select(static stone => stone.Id));
        for (var i = 0; i < transfers.Length; i++) Animate(step.Kind, transfers[i], movedStones[i]);
    }

    /// <summary>Updates the slots, but not the screen. Returns the stones that each transfer moves.</summary>
    private SlotEntity[][] Apply(Transfer[] transfers)
    {
        var stones = new SlotEntity[transfers.Length][];
        var slots = _stones.CopySlots();
        for (var i = 0; i < transfers.Length; i++) stones[i] = TakeStones(slots, transfers[i]);
        for (var i = 0; i < transfers.Length; i++)
        {
            if (transfers[i].To == Transfer.Nowhere) continue;
            var to = rotate(transfers[i].To);
            slots[to] = slots[to].Plus(stones[i]);
        }
        _stones = new(slots);
        return stones;
    }

    /// <summary>Removes the stones of a transfer from their slot and returns them. If they don't come from the board, creates new ones.</summary>
    private SlotEntity[] TakeStones(SlotData[] slots, Transfer transfer)
    {
        if (transfer.From == Transfer.Nowhere) return SlotEntity.Stone.Create(transfer.Count);
        var from = rotate(transfer.From);
        var stones = slots[from].GetStones();
        slots[from] = slots[from].WithStones(stones.Skip(transfer.Count).ToArray());
        return stones.Take(transfer.Count).ToArray();
    }

    /// <summary>Replaces the stones if their number differs from the game's state.</summary>
    public void Correct(BoardState state)
    {
        var isRight = CountOnScreen(state).SequenceEqual(_stones.Slots.Select(static slot => slot.StoneCount));
        if (isRight && BoardCheck.Compare(skin, _stones, out _)) return;
        Log.Warning($"State out of sync after animation, fixing!\n state: {state}");
        _stones = CreateStones(state);
        BoardCheck.Rebuild(skin, _stones, pool);
    }

    private void Animate(BoardStepKind kind, Transfer transfer, SlotEntity[] stones)
    {
        if (transfer.From == Transfer.Nowhere)
        {
            var target = rotate(transfer.To);
            _animator.PopulateSlot(target, _stones.Slots[target].WithStones(stones));
            return;
        }
        string[] ids = [.. stones.Select(static stone => stone.Id)];
        if (transfer.To != Transfer.Nowhere)
        {
            _animator.Throw(ids, rotate(transfer.To), static () => new ArcParameters(Height: 2.5f), noise: .03f);
            return;
        }
        var slot = skin.GetSlotAgent(rotate(transfer.From));
        foreach (var (_, agent) in _animator.TakeAgents(ids))
        {
            if (kind == BoardStepKind.Payment) agent.SetAction(new StoneDespawnAction(slot, _animator.Speed));
            else agent.SetAction(new StoneDestroyAction(slot, _animator.Speed));
        }
    }

    private BoardStateData CreateStones(BoardState state) => BoardStateBuilder.BuildBoardState(CountOnScreen(state));

    /// <summary>Returns the number of stones in each slot on the screen.</summary>
    private int[] CountOnScreen(BoardState state)
    {
        var counts = state.ToCounts();
        return [.. Enumerable.Range(0, counts.Length).Select(slot => counts[rotate(slot)])];
    }
}
