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
        foreach (var (transfer, stones) in transfers.Zip(movedStones))
            if (transfer.From != Transfer.Nowhere) skin.GetSlotAgent(rotate(transfer.From)).UnassignStones(GetIds(stones));
        foreach (var (transfer, stones) in transfers.Zip(movedStones)) Animate(step.Kind, transfer, stones);
    }

    /// <summary>Updates the slots, but not the screen. Returns the stones that each transfer moves.</summary>
    private SlotEntity[][] Apply(Transfer[] transfers)
    {
        var slots = _stones.CopySlots();
        SlotEntity[][] movedStones = [.. transfers.Select(transfer => TakeStones(slots, transfer))];
        foreach (var (transfer, stones) in transfers.Zip(movedStones))
        {
            if (transfer.To == Transfer.Nowhere) continue;
            var to = rotate(transfer.To);
            slots[to] = slots[to].Plus(stones);
        }
        _stones = new(slots);
        return movedStones;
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
        if (transfer.From == Transfer.Nowhere) AddToScreen(rotate(transfer.To), stones);
        else if (transfer.To == Transfer.Nowhere) RemoveFromScreen(rotate(transfer.From), stones, kind);
        else _animator.Throw(GetIds(stones), rotate(transfer.To), static () => new ArcParameters(Height: 2.5f), noise: .03f);
    }

    private void AddToScreen(int screenSlot, SlotEntity[] stones) =>
        _animator.PopulateSlot(screenSlot, _stones.Slots[screenSlot].WithStones(stones));

    private void RemoveFromScreen(int screenSlot, SlotEntity[] stones, BoardStepKind kind)
    {
        var slot = skin.GetSlotAgent(screenSlot);
        foreach (var (_, agent) in _animator.TakeAgents(GetIds(stones)))
        {
            if (kind == BoardStepKind.Payment) agent.SetAction(new StoneDespawnAction(slot, _animator.Speed));
            else agent.SetAction(new StoneDestroyAction(slot, _animator.Speed));
        }
    }

    private static string[] GetIds(SlotEntity[] stones) => [.. stones.Select(static stone => stone.Id)];

    private BoardStateData CreateStones(BoardState state) => BoardStateBuilder.BuildBoardState(CountOnScreen(state));

    /// <summary>Returns the number of stones in each slot on the screen.</summary>
    private int[] CountOnScreen(BoardState state)
    {
        var counts = state.ToCounts();
        return [.. Enumerable.Range(0, counts.Length).Select(slot => counts[rotate(slot)])];
    }
}
