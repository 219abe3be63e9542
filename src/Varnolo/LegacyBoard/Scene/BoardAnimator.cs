using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Boards.Stones.Moves;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>
/// Plays the steps of the older board one after the other, with the newer board's stones. It tracks individual stones,
/// while the state only counts them. If the two differ, the state is right.
/// </summary>
internal sealed class BoardAnimator(StoneEntityAgentPool pool, AnnouncerHUDManager announcer) : Stagelet, IBoardAnimator
{
    private const int StonesInPool = 150;
    private const float EndSeconds = 1.4f;

    private readonly Queue<(Action Begin, Callback? Shown)> _steps = new();
    private StoneAnimator _animator = null!;
    private BoardSkin? _skin;
    private BoardStateData _stones = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
    private BoardState _state;
    private Callback? _stepCallback;
    private double _pauseEndTime;
    private int _lastTargetSlot, _round, _target;
    private bool _isRoundDecided;

    public EndGameBoardManager EndGame { get; } = new(pool);

    /// <summary>Whether the local player is the board's second player and sees it from the other side.</summary>
    public bool IsRotated { get; set; }

    /// <summary>Whether the moving stones will make a capture.</summary>
    public bool LeadsToCapture { get; private set; }

    /// <summary>Whether the board is covered by its lid.</summary>
    public bool IsCovered { set => _skin?.Lid.Node.Active = value; }

    public BoardSkin Skin => _skin ?? throw new InvalidOperationException("[BoardAnimator] There is no board before the first game");

    public event Action<int>? OnSlotTapped;

    /// <summary>Raised when the pointer enters or leaves a slot.</summary>
    public event Action<int, bool>? OnSlotHovered;
    public event Action? OnLidTapped;
    public event Action<int>? OnTurn;

    /// <summary>Raised with a round's index when the round begins, and again with the winner's side when it ends.</summary>
    public event Action<int, int?>? OnRound;

    /// <summary>Raised when a step is shown. The move is null if stones are added without one.</summary>
    public event Action<BoardStep, BoardMove?>? OnStep;

    /// <summary>Raised when a round is decided and all stones rest. Later movements are only visual and don't change the state.</summary>
    public event Action? OnDecided;

    /// <summary>Raised with the winner's side when the game is decided, before the winner is announced.</summary>
    public event Action<int>? OnGameDecided;

    /// <summary>Raised when a round is over, with the winner's side, the reason, and whether the game is over too.</summary>
    public event Action<int, VictoryType, bool>? OnEnd;

    public event Action? OnTimeOut;

    /// <summary>Raised when a side has run empty, with its first pit as numbered on the screen.</summary>
    public event Action<int>? OnEmptySide;

    /// <summary>Creates the board for a new game.</summary>
    public void CreateBoard(BoardLook look, string? playerStones, string? opponentStones, int rounds)
    {
        _skin?.Node.Destroy();
        _skin = BoardSkinMold.From(look).Instantiate(Node).Get<BoardSkin>()!;
        _animator = new(_skin, pool);
        foreach (var slot in _skin.Slots) slot.StoneAgentPool = pool;
        _skin.Init(slot => OnSlotTapped?.Invoke(slot), (slot, hasEntered) => OnSlotHovered?.Invoke(slot, hasEntered));
        _skin.Lid.Clicked = () => OnLidTapped?.Invoke();
        _skin.SetRounds(rounds);
        pool.ReleaseAllAgents();
        pool.SetMatchStoneSkins(playerStones ?? "default", opponentStones ?? "default");
    }

    public int Rotate(int slot) => IsRotated ? (slot + BoardState.Side) % BoardState.SlotCount : slot;

    public Callback LayOut(BoardState state, int target, int round)
    {
        Stop();
        return Enqueue(() =>
        {
            _state = state;
            _round = round;
            _isRoundDecided = false;
            _stones = CreateStones();
            Skin.ReleaseAllStoneAgents();
            SetTarget(target);
            OnRound?.Invoke(round, null);
            _animator.PopulateSlots(_stones, _animator.Clear());
        });
    }

    public Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move)
    {
        ClearMarks();
        if (steps.Count == 0) return Callback.Instant;
        var before = _state.ToCounts();
        var after = steps[^1].State.ToCounts();
        LeadsToCapture = steps.Any(static step => step.Kind == BoardStepKind.Capture);
        EndGame.Gains = [.. Enumerable.Range(0, after.Length).Select(slot => after[Rotate(slot)] - before[Rotate(slot)])];
        foreach (var step in steps.SkipLast(1)) _steps.Enqueue((() => Show(step, move), null));
        return Enqueue(() => Show(steps[^1], move));
    }

    public void BeginTurn(int side)
    {
        if (Rotate(side * BoardState.Side) == 0) Skin.SetPlayerTurn();
        else Skin.SetOpponentTurn();
        OnTurn?.Invoke(side);
    }

    public Callback Freeze() => EndGame.Freeze(Skin);

    public void Unfreeze() => EndGame.Unfreeze();

    /// <summary>Shows praise after all steps that were queued before it.</summary>
    public void Say(Praise praise) => _steps.Enqueue((() => announcer.Say(praise.Words, praise.Points), null));

    public void SetTarget(int target)
    {
        _target = target;
        Skin.SetTargetScore(target);
        Skin.RestartMatchAnimation();
    }

    public Callback EndRound(int winningSide, VictoryType type, bool isLastRound)
    {
        ClearMarks();
        _steps.Enqueue((() =>
        {
            _isRoundDecided = true;
            OnDecided?.Invoke();
        }, null));
        if (type == VictoryType.EmptyRow) _steps.Enqueue((ExplainEmptySide, null));
        if (isLastRound) _steps.Enqueue((() => OnGameDecided?.Invoke(winningSide), null));
        return Enqueue(() =>
        {
            announcer.Clear();
            if (Rotate(winningSide * BoardState.Side) == 0) Skin.PlayerWonMatchAnimation(isLastRound);
            else Skin.OpponentWonMatchAnimation(isLastRound);
            OnRound?.Invoke(_round, winningSide);
            OnEnd?.Invoke(winningSide, type, isLastRound);
            _pauseEndTime = Stage.Clock.Time + EndSeconds;
        });
    }

    public void ShowTimeOut(int side) => OnTimeOut?.Invoke();

    public void Stop()
    {
        announcer.Clear();
        EndGame.Reset();
        if (_skin != null) ClearMarks();
        Callback?[] pendingCallbacks = [_stepCallback, .. _steps.Select(static step => step.Shown)];
        _steps.Clear();
        _stepCallback = null;
        foreach (var callback in pendingCallbacks) callback?.Settle();
    }

    public void ClearMarks()
    {
        foreach (var slot in Skin.Slots)
        {
            slot.ResetHints();
            slot.HideOutOfReach();
            slot.HideBoostEligibleHint();
            slot.HideSowTapAnimation();
        }
    }

    protected override void Awake()
    {
        pool.InitializePool(StonesInPool);
        pool.Node.Add(EndGame.Ghosts);
    }

    protected override void Update()
    {
        if (_skin == null) return;
        EndGame.Update(Stage.Clock.Delta);
        _skin.UpdateBoardSkin(Stage.Clock.Delta);
        if (!pool.UpdateAgents() || _skin.Curtain.IsDown || announcer.MustBeRead || Stage.Clock.Time < _pauseEndTime) return;
        if (_stepCallback is { } callback)
        {
            _stepCallback = null;
            if (!_isRoundDecided) CorrectStones();
            callback.Settle();
        }
        if (!_steps.TryDequeue(out var next)) return;
        _stepCallback = next.Shown;
        next.Begin();
    }

    private Callback Enqueue(Action begin)
    {
        var callback = new Callback();
        _steps.Enqueue((begin, callback));
        return callback;
    }

    private void ExplainEmptySide()
    {
        var stones = _state.ToCounts();
        var emptySide = BoardVerdict.IsEmpty(stones, 0) ? 0 : 1;
        var playerSide = Rotate(0) == 0 ? 0 : 1;
        announcer.AnnounceEmptySide(emptySide == playerSide, stones[BoardRing.StoreOf(playerSide)], stones[BoardRing.StoreOf(1 - playerSide)]);
        OnEmptySide?.Invoke(Rotate(emptySide * BoardState.Side));
    }

    private void Show(BoardStep step, BoardMove? move)
    {
        if (step.Kind == BoardStepKind.Stones && BoardVerdict.Judge(_state, _target) is { IsTie: true }) announcer.Tell(AnnouncementType.Tiebreaker);
        _state = step.State;
        if (step.Transfers is [.., { To: not Transfer.Nowhere and var targetSlot }]) _lastTargetSlot = Rotate(targetSlot);
        switch (step.Kind)
        {
            case BoardStepKind.Sow when step.Transfers is [{ From: var from }, ..]: Sow(Rotate(from)); break;
            case BoardStepKind.Capture: Capture(Rotate(step.Transfers[0].From), Rotate(step.Transfers[1].From), Rotate(step.Transfers[0].To)); break;
            case BoardStepKind.FreeTurn: Skin.GetSlotAgent(_lastTargetSlot).ShowStoreHighlight(); break;
            default: Move(step); break;
        }
        OnStep?.Invoke(step, move);
    }

    private void Sow(int pit)
    {
        Skin.GetSlotAgent(pit).ShowSowTapAnimation();
        _stones = SequentialDistribution.Execute(_stones, pit, _stones.Slots[pit].BoardSide);
        SowMove.Show(_animator, new(new(MoveType.Sow, new SowMoveData { SlotIndex = pit }), _stones));
    }

    private void Capture(int landing, int opposite, int store)
    {
        var side = _stones.Slots[landing].BoardSide;
        _stones = MoveAllStonesToStore.Execute(MoveAllStonesToStore.Execute(_stones, landing, side), opposite, side);
        LeadsToCapture = false;
        CaptureMove.Show(
            _animator,
            new(new(MoveType.Capture, new CaptureMoveData { LandingSlotIndex = landing, OppositeSlotIndex = opposite, StoreSlotIndex = store }), _stones));
        announcer.Tell(AnnouncementType.Capture, isOpponents: store == BoardStateData.OpponentStore);
    }

    /// <summary>Removes all moving stones from their slots before adding any, as <see cref="BoardRules"/> does.</summary>
    private void Move(BoardStep step)
    {
        var slots = _stones.CopySlots();
        var moved = step.Transfers.Select(transfer =>
        {
            if (transfer.From == Transfer.Nowhere) return SlotEntity.Stone.Create(transfer.Count);
            var from = Rotate(transfer.From);
            slots[from].TryGetStoneEntities(out var stones);
            slots[from] = slots[from].WithStones(stones.Skip(transfer.Count).ToArray());
            return stones.Take(transfer.Count).ToArray();
        }).ToArray();
        for (var i = 0; i < moved.Length; i++)
        {
            if (step.Transfers[i].To == Transfer.Nowhere) continue;
            var to = Rotate(step.Transfers[i].To);
            slots[to] = slots[to].Plus(moved[i]);
        }
        _stones = new(slots);

        for (var i = 0; i < moved.Length; i++)
            if (step.Transfers[i].From != Transfer.Nowhere)
                Skin.GetSlotAgent(Rotate(step.Transfers[i].From)).UnassignStones(moved[i].Select(static stone => stone.Id));
        for (var i = 0; i < moved.Length; i++) Fly(step, step.Transfers[i], moved[i]);
    }

    private void Fly(BoardStep step, Transfer transfer, SlotEntity[] stones)
    {
        string[] ids = [.. stones.Select(static stone => stone.Id)];
        if (transfer.From == Transfer.Nowhere) _animator.PopulateSlot(Rotate(transfer.To), _stones.Slots[Rotate(transfer.To)].WithStones(stones));
        else if (transfer.To != Transfer.Nowhere) _animator.Throw(ids, Rotate(transfer.To), static () => new(Height: 2.5f), noise: .03f);
        else
            foreach (var (_, agent) in _animator.TakeAgents(ids))
                agent.SetAction(step.Kind == BoardStepKind.Payment
                    ? new StoneDespawnAction(Skin.GetSlotAgent(Rotate(transfer.From)), _animator.Speed)
                    : new StoneDestroyAction(Skin.GetSlotAgent(Rotate(transfer.From)), _animator.Speed));
    }

    private void CorrectStones()
    {
        var counts = _state.ToCounts();
        if (Enumerable.Range(0, counts.Length).All(slot => counts[Rotate(slot)] == _stones.Slots[slot].StoneCount) && BoardCheck.Compare(Skin, _stones, out _))
            return;
        Log.Warning($"State out of sync after animation, fixing!\n state: {_state}");
        _stones = CreateStones();
        BoardCheck.Rebuild(Skin, _stones, pool);
    }

    /// <summary>Creates stones according to the state, in slots as numbered on the screen.</summary>
    private BoardStateData CreateStones()
    {
        var counts = _state.ToCounts();
        return BoardStateBuilder.BuildBoardState([.. Enumerable.Range(0, counts.Length).Select(slot => counts[Rotate(slot)])]);
    }
}
