using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Stones;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>
/// Plays the steps of the older board one after the other, with the newer board's stones. The game continues when the callbacks
/// that this class returns are settled.
/// </summary>
internal sealed class BoardAnimator(StoneEntityAgentPool pool, AnnouncerHUDManager announcer) : Stagelet, IBoardAnimator
{
    private const int StonesInPool = 150;
    private const float EndSeconds = 1.4f;

    private readonly Queue<(Action Begin, Callback? Shown)> _steps = new();
    private BoardSkin? _skin;
    private ShownStones _stones = null!;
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
        _stones = new(_skin, pool, Rotate);
        foreach (var slot in _skin.Slots) slot.StoneAgentPool = pool;
        _skin.Init(slot => OnSlotTapped?.Invoke(slot), (slot, hasEntered) => OnSlotHovered?.Invoke(slot, hasEntered));
        _skin.Lid.Clicked = () => OnLidTapped?.Invoke();
        _skin.SetRounds(rounds);
        pool.ReleaseAllAgents();
        pool.SetMatchStoneSkins(playerStones ?? "default", opponentStones ?? "default");
    }

    public int Rotate(int slot) => IsRotated ? (slot + BoardState.SlotsPerSide) % BoardState.SlotCount : slot;

    public Callback LayOut(BoardState state, int target, int round)
    {
        Stop();
        return Enqueue(() =>
        {
            _state = state;
            _round = round;
            _isRoundDecided = false;
            SetTarget(target);
            OnRound?.Invoke(round, null);
            _stones.LayOut(state);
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
        if (Rotate(side * BoardState.SlotsPerSide) == 0) Skin.SetPlayerTurn();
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
            if (Rotate(winningSide * BoardState.SlotsPerSide) == 0) Skin.PlayerWonMatchAnimation(isLastRound);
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
            if (!_isRoundDecided) _stones.Correct(_state);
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
        OnEmptySide?.Invoke(Rotate(emptySide * BoardState.SlotsPerSide));
    }

    private void Show(BoardStep step, BoardMove? move)
    {
        if (step.Kind == BoardStepKind.Stones && BoardVerdict.Judge(_state, _target) is { IsTie: true }) announcer.Tell(AnnouncementType.Tiebreaker);
        _state = step.State;
        if (step.Transfers is [.., { To: not Transfer.Nowhere and var targetSlot }]) _lastTargetSlot = Rotate(targetSlot);
        switch (step.Kind)
        {
            case BoardStepKind.Sow when step.Transfers is [{ From: var pit }, ..]:
                Skin.GetSlotAgent(Rotate(pit)).ShowSowTapAnimation();
                _stones.Sow(Rotate(pit));
                break;
            case BoardStepKind.Capture:
                LeadsToCapture = false;
                _stones.Capture(step.Transfers[0], step.Transfers[1]);
                announcer.Tell(AnnouncementType.Capture, isOpponents: Rotate(step.Transfers[0].To) == BoardStateData.OpponentStore);
                break;
            case BoardStepKind.FreeTurn:
                Skin.GetSlotAgent(_lastTargetSlot).ShowStoreHighlight();
                break;
            default:
                _stones.Move(step);
                break;
        }
        OnStep?.Invoke(step, move);
    }
}
