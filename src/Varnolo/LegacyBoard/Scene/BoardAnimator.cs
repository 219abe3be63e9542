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

    private readonly AnimationSteps _steps = new();
    private BoardSkin? _skin;
    private ShownStones _stones = null!;
    /// <summary>The state after the last step that has been shown. The game itself may already be ahead.</summary>
    private BoardState _shownState;
    private double _pauseEndTime;
    private int _round, _target;
    private bool _isRoundDecided;

    public EndGameBoardManager EndGame { get; } = new(pool);

    /// <summary>The side of the local player: 0 or, if they are the board's second player and see it from the other side, 1.</summary>
    public int PlayerSide { get; set; }

    /// <summary>Whether the moving stones will make a capture.</summary>
    public bool LeadsToCapture { get; private set; }

    /// <summary>Whether the board is covered by its lid.</summary>
    public bool IsCovered { set => _skin?.Lid.Node.Active = value; }

    public BoardSkin Skin => _skin ?? throw new InvalidOperationException("[BoardAnimator] There is no board before the first game");

    public event Action<int>? OnSlotTapped;

    /// <summary>Raised when the pointer enters or leaves a slot.</summary>
    public event Action<int, bool>? OnSlotHovered;
    public event Action? OnLidTapped;

    /// <summary>Raised with a round's index when its stones are laid out.</summary>
    public event Action<int>? OnRoundBegan;

    /// <summary>Raised with the side whose turn begins.</summary>
    public event Action<int>? OnTurn;
    public event Action? OnTimeOut;

    /// <summary>Raised when a step is shown. The move is null if stones are added without one.</summary>
    public event Action<BoardStep, BoardMove?>? OnStep;

    // At the end of a round, these events are raised in this order.

    /// <summary>Raised when a round is decided and all stones rest. Later movements are only visual and don't change the state.</summary>
    public event Action? OnRoundDecided;

    /// <summary>Raised when a side has run empty, with its first pit as numbered on the screen.</summary>
    public event Action<int>? OnEmptySide;

    /// <summary>Raised with the winner's side if the round has decided the game.</summary>
    public event Action<int>? OnGameDecided;

    /// <summary>Raised with the round's index and the winner's side when the winner is announced.</summary>
    public event Action<int, int>? OnRoundEnded;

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

    /// <summary>Converts a slot of the state into the one on the screen, or back. On the screen, pits 0 to 5 are always the local player's.</summary>
    public int Rotate(int slot) => PlayerSide == 0 ? slot : Seat.Rotate(slot);

    /// <summary>Converts the stone counts of the state's slots into those of the slots on the screen, or back.</summary>
    public int[] Rotate(int[] slots) => PlayerSide == 0 ? slots : Seat.Rotate(slots);

    public Callback LayOut(BoardState state, int target, int round)
    {
        Stop();
        return _steps.AddLast(() =>
        {
            _shownState = state;
            _round = round;
            _isRoundDecided = false;
            SetTarget(target);
            OnRoundBegan?.Invoke(round);
            _stones.LayOut(state);
        });
    }

    public Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move)
    {
        ClearMarks();
        if (steps.Count == 0) return Callback.Instant;
        LeadsToCapture = steps.Any(static step => step.Kind == BoardStepKind.Capture);
        EndGame.Gains = CountGains(finalState: steps[^1].State);
        var lastIndex = steps.Count - 1;
        foreach (var index in Enumerable.Range(0, lastIndex)) _steps.Add(() => Show(steps, index, move));
        return _steps.AddLast(() => Show(steps, lastIndex, move));
    }

    /// <summary>Returns how many stones each slot on the screen gains between the shown state and this one.</summary>
    private int[] CountGains(BoardState finalState)
    {
        var shownStones = Rotate(_shownState.ToCounts());
        var finalStones = Rotate(finalState.ToCounts());
        return [.. finalStones.Zip(shownStones, static (final, shown) => final - shown)];
    }

    public void BeginTurn(int side)
    {
        if (side == PlayerSide) Skin.SetPlayerTurn();
        else Skin.SetOpponentTurn();
        OnTurn?.Invoke(side);
    }

    public Callback Freeze() => EndGame.Freeze(Skin);

    public void Unfreeze() => EndGame.Unfreeze();

    /// <summary>Shows praise after all steps that were queued before it.</summary>
    public void Say(Praise praise) => _steps.Add(() => announcer.ShowText(praise.Words, praise.Points));

    public void SetTarget(int target)
    {
        _target = target;
        Skin.SetTargetScore(target);
        Skin.HideRoundWinner();
    }

    public Callback EndRound(int winningSide, VictoryType type, bool isLastRound)
    {
        ClearMarks();
        _steps.Add(DecideRound);
        if (type == VictoryType.EmptyRow) _steps.Add(ExplainEmptySide);
        if (isLastRound) _steps.Add(() => OnGameDecided?.Invoke(winningSide));
        return _steps.AddLast(() => AnnounceWinner(winningSide, isLastRound));
    }

    private void DecideRound()
    {
        _isRoundDecided = true;
        OnRoundDecided?.Invoke();
    }

    private void ExplainEmptySide()
    {
        var stones = _shownState.ToCounts();
        var emptySide = BoardVerdict.IsEmpty(stones, 0) ? 0 : 1;
        var opponentSide = 1 - PlayerSide;
        announcer.AnnounceEmptySide(
            isOwn: emptySide == PlayerSide, playerScore: stones[BoardRing.StoreOf(PlayerSide)], opponentScore: stones[BoardRing.StoreOf(opponentSide)]);
        OnEmptySide?.Invoke(Rotate(BoardRing.FirstPitOf(emptySide)));
    }

    private void AnnounceWinner(int winningSide, bool isLastRound)
    {
        announcer.Clear();
        Skin.ShowRoundWinner(isPlayer: winningSide == PlayerSide, isLastRound);
        OnRoundEnded?.Invoke(_round, winningSide);
        _pauseEndTime = Stage.Clock.Time + EndSeconds;
    }

    public void ShowTimeOut() => OnTimeOut?.Invoke();

    public void Stop()
    {
        announcer.Clear();
        EndGame.Reset();
        if (_skin != null) ClearMarks();
        _steps.Cancel();
    }

    public void ClearMarks()
    {
        foreach (var slot in Skin.Slots)
        {
            slot.ResetHints();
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
        var areStonesAtRest = pool.UpdateAgents();
        var isStepOver = areStonesAtRest && !_skin.Curtain.IsDown && !announcer.MustBeRead && Stage.Clock.Time >= _pauseEndTime;
        if (!isStepOver) return;
        if (_steps.End() is { } endedAnimation)
        {
            if (!_isRoundDecided) _stones.Correct(_shownState);
            endedAnimation.Settle();
        }
        _steps.BeginNext();
    }

    /// <param name="steps">All steps of the move.</param>
    private void Show(IReadOnlyList<BoardStep> steps, int index, BoardMove? move)
    {
        var step = steps[index];
        // Stones that are added after a tie break it. Others come from an offer or a lesson.
        var wasTied = BoardVerdict.Judge(_shownState, _target) is { IsTie: true };
        if (step.Kind == BoardStepKind.Stones && wasTied) announcer.Show(AnnouncementType.Tiebreaker);

        _shownState = step.State;
        var transfers = step.Transfers;
        switch (step.Kind)
        {
            case BoardStepKind.Sow:
                var pit = Rotate(transfers[0].From);
                Skin.GetSlotAgent(pit).ShowSowTapAnimation();
                _stones.Sow(pit);
                break;
            case BoardStepKind.Capture:
                LeadsToCapture = false;
                _stones.Capture(landing: transfers[0], opposite: transfers[1]);
                var store = Rotate(transfers[0].To);
                announcer.Show(AnnouncementType.Capture, isOpponents: store == BoardStateData.OpponentStore);
                break;
            case BoardStepKind.FreeTurn:
                // The sow before this step has ended in the player's store.
                var sow = steps[index - 1];
                Skin.GetSlotAgent(Rotate(sow.Transfers[^1].To)).ShowStoreHighlight();
                break;
            default:
                _stones.Move(step);
                break;
        }
        OnStep?.Invoke(step, move);
    }
}
