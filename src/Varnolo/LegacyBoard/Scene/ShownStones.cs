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
/// <param name="rotate">Converts a slot of the state into the one on the screen, or back.</param>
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
        _animator.PopulateSlots(_stones, _animator.Clear());
    }

    /// <param name="pit">As numbered on the screen.</param>
    public void Sow(int pit)
    {
        _stones = SequentialDistribution.Execute(_stones, pit, _stones.Slots[pit].BoardSide);
        SowMove.Show(_animator, new(new(MoveType.Sow, new SowMoveData { SlotIndex = pit }), _stones));
    }

    /// <param name="landing">Moves the last stone of the sow to the store.</param>
    /// <param name="opposite">Moves the captured stones to the store.</param>
    public void Capture(Transfer landing, Transfer opposite)
    {
        var capture = new CaptureMoveData
        {
            LandingSlotIndex = rotate(landing.From), OppositeSlotIndex = rotate(opposite.From), StoreSlotIndex = rotate(landing.To),
        };
        var side = _stones.Slots[capture.LandingSlotIndex].BoardSide;
        _stones = MoveAllStonesToStore.Execute(_stones, capture.LandingSlotIndex, side);
        _stones = MoveAllStonesToStore.Execute(_stones, capture.OppositeSlotIndex, side);
        CaptureMove.Show(_animator, new(new(MoveType.Capture, capture), _stones));
    }

    /// <summary>Moves, adds or removes stones. All moving stones leave their slots before any arrive, as in <see cref="BoardRules"/>.</summary>
    public void Move(BoardStep step)
    {
        var slots = _stones.CopySlots();
        var moved = step.Transfers.Select(transfer =>
        {
            if (transfer.From == Transfer.Nowhere) return SlotEntity.Stone.Create(transfer.Count);
            var from = rotate(transfer.From);
            slots[from].TryGetStoneEntities(out var stones);
            slots[from] = slots[from].WithStones(stones.Skip(transfer.Count).ToArray());
            return stones.Take(transfer.Count).ToArray();
        }).ToArray();
        for (var i = 0; i < moved.Length; i++)
        {
            if (step.Transfers[i].To == Transfer.Nowhere) continue;
            var to = rotate(step.Transfers[i].To);
            slots[to] = slots[to].Plus(moved[i]);
        }
        _stones = new(slots);

        for (var i = 0; i < moved.Length; i++)
            if (step.Transfers[i].From != Transfer.Nowhere)
                skin.GetSlotAgent(rotate(step.Transfers[i].From)).UnassignStones(moved[i].Select(static stone => stone.Id));
        for (var i = 0; i < moved.Length; i++) Fly(step, step.Transfers[i], moved[i]);
    }

    /// <summary>Replaces the stones if their number differs from the game's state.</summary>
    public void Correct(BoardState state)
    {
        var counts = state.ToCounts();
        var isRight = Enumerable.Range(0, counts.Length).All(slot => counts[rotate(slot)] == _stones.Slots[slot].StoneCount);
        if (isRight && BoardCheck.Compare(skin, _stones, out _)) return;
        Log.Warning($"State out of sync after animation, fixing!\n state: {state}");
        _stones = CreateStones(state);
        BoardCheck.Rebuild(skin, _stones, pool);
    }

    private void Fly(BoardStep step, Transfer transfer, SlotEntity[] stones)
    {
        string[] ids = [.. stones.Select(static stone => stone.Id)];
        if (transfer.From == Transfer.Nowhere) _animator.PopulateSlot(rotate(transfer.To), _stones.Slots[rotate(transfer.To)].WithStones(stones));
        else if (transfer.To != Transfer.Nowhere) _animator.Throw(ids, rotate(transfer.To), static () => new(Height: 2.5f), noise: .03f);
        else
            foreach (var (_, agent) in _animator.TakeAgents(ids))
                agent.SetAction(step.Kind == BoardStepKind.Payment
                    ? new StoneDespawnAction(skin.GetSlotAgent(rotate(transfer.From)), _animator.Speed)
                    : new StoneDestroyAction(skin.GetSlotAgent(rotate(transfer.From)), _animator.Speed));
    }

    private BoardStateData CreateStones(BoardState state)
    {
        var counts = state.ToCounts();
        return BoardStateBuilder.BuildBoardState([.. Enumerable.Range(0, counts.Length).Select(slot => counts[rotate(slot)])]);
    }
}
