using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Hints;
using Varnolo.Boards.Stones;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Sound;
using Varnolo.Tutorial;
using Varnolo.Ui.Parts;

namespace Varnolo.Boards;

/// <summary>
/// Lays out the board for a match, forwards taps, and shows hints and highlights for each move. It also gives the
/// stones' animations access to the slots.
/// </summary>
public sealed partial class BoardController(IEnumerable<BoardLook> looks, StoneEntityAgentPool stoneAgentPool) : MatchFollower, ISlots
{
    private readonly Dictionary<string, Stagemold> _boardSkins = looks.ToDictionary(static look => look.Id, BoardSkinMold.From);

    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IStoneLandingService StoneLandingService { get; }
    [Injected] private partial IInputController InputController { get; }
    [Injected] private partial IBoardGameService? BoardGameService { get; }

    private readonly Noise _refusalNoise = new(BoardSounds.Refusal, Noise.SlightVariation);

    // Created for each match.
    private BoardSkin? _currentBoardSkin;
    private BoardHints? _hints;
    private EarlyTap? _earlyTap;

    // What the board is showing. The match itself may already be ahead.
    private int _round;
    private bool _isPlayersTurn;

    /// <summary>Whether the sow that is being shown will make a capture.</summary>
    private bool _willSowCapture;

    /// <summary>Raised when the board for a new match has been created.</summary>
    public event Action? OnSlotsReady;

    /// <summary>Whether stones are still moving for an earlier move.</summary>
    public Func<bool> AreStonesMoving { get; set; } = static () => false;

    /// <summary>Called when the board has turned because the window has another shape.</summary>
    public Action Turned { get; set; } = static () => { };

    internal StoneEntityAgentPool StoneAgentPool { get; set; } = stoneAgentPool;

    public override bool IsBusy => _currentBoardSkin?.IsBusy == true;

    /// <summary>Whether earlier moves are still being shown. Meanwhile, taps are queued or refused.</summary>
    private bool IsShowingMoves => AreStonesMoving() || VarnoloCoreService.AreListenersBusy();

    private bool IsInLesson => TutorialStepManager.For(VarnoloCoreService.LastGameMatchData?.MatchParameters) != null;

    private BoardSkin Skin => _currentBoardSkin ?? throw new InvalidOperationException("[BoardController] The board does not exist before the first match");

    public SlotAgent GetSlotAgent(int index) => Skin.GetSlotAgent(index);
    public Vector2 GetSlotPosition(int index) => Skin.GetSlotPosition(index);
    public Vector2 ReserveStonePositionOnSlot(int index, string? stoneId) => Skin.ReserveStonePositionOnSlot(index, stoneId);
    public List<string> ReleaseAllStoneAgentsForSlot(int index) => Skin.ReleaseAllStoneAgentsForSlot(index);

    public void SlotSelected(int slotIndex)
    {
        if (IsShowingMoves)
        {
            if (TryQueueTap(slotIndex)) return;
            Log.Info($"[BoardController] Slot selection blocked - Stones moving: {AreStonesMoving()}, Board busy: {IsBusy}");
            PlayRefusal(slotIndex);
            return;
        }
        var tap = new SlotIndexSignal { SourceView = nameof(SlotAgent), SlotIndex = slotIndex };
        SignalService.Emit(tap);
        if (!tap.IsHandled) HandleInvalidTap(slotIndex);
    }

    public override void OnMove(ProcessedMove processedMove)
    {
        var data = processedMove.MovePlayed.MoveData;

        // A match can end before its board has been shown.
        if (_currentBoardSkin == null && data is not StartMatchMoveData) return;
        ShowRoundWinner(data);
        switch (data)
        {
            case StartMatchMoveData start:
                OnStartMatch(start.MatchParameters.BoardSkin);
                Skin.SetRounds(start.MatchParameters.RoundParameters.Length);
                if (start.MatchParameters.RoundParameters is [var first, ..]) Skin.SetTargetScore(first.TargetScore);
                break;
            case StartRoundMoveData start:
                _round = start.RoundIndex;
                Skin.ReleaseAllStoneAgents();
                Skin.SetTargetScore(start.RoundParamaters.TargetScore);
                Skin.HideRoundWinner();
                break;
            case IPlayerToMove next:
                var isOpponentsTurnStart = data is StartTurnMoveData && !IsLocalPlayer(next.TurnPlayerId);
                if (isOpponentsTurnStart) _earlyTap?.Clear();
                BeginTurn(next.TurnPlayerId);
                break;
            case SowMoveData sow:
                _hints?.ResetHints();
                GetSlotAgent(sow.SlotIndex).ShowSowTapAnimation();
                _willSowCapture = WillSowMoveResultInCapture(sow);
                break;
            case BoostMoveData:
                _hints?.ResetHints();
                _willSowCapture = false;
                break;
            case CaptureMoveData:
                _willSowCapture = false;
                break;
            case KeepPlayingMoveData { KeepPlaying: true } keepPlaying:
                _earlyTap?.Clear();
                Skin.SetTargetScore(keepPlaying.NewTargetScore);
                // The ribbon may have appeared after a quick decision.
                Skin.HideRoundWinner();
                break;
            case EndMatchMoveData or EndRoundMoveData or VictoryCheatMoveData:
                _hints?.ResetHints();
                _earlyTap?.Clear();
                break;
        }
    }

    /// <summary>Whether the slots show exactly the stones of this board. If not, the error lists the differences.</summary>
    public bool ValidateBoardStateVisualization(BoardStateData boardState, out string error) => BoardCheck.Compare(Skin, boardState, out error);

    /// <summary>Moves stones that are shown in the wrong slot into the right one.</summary>
    public void FixVisualizationDiscrepancies(BoardStateData correctBoardState, StoneEntityAgentPool agentPool) =>
        BoardCheck.Relocate(Skin, correctBoardState, agentPool);

    /// <summary>Removes all stones and lays out those of the given board.</summary>
    public void RebuildStones(BoardStateData boardState, StoneEntityAgentPool agentPool) => BoardCheck.Rebuild(Skin, boardState, agentPool);

    protected override void StartFollowing()
    {
        Own(
            StoneLandingService.ListenToAllLandings(OnStoneLandingRaw),
            StoneLandingService.ListenToExtraMoveLandings(OnExtraMoveLanding),
            SignalService.Listen<KeepPlayingSignal>(OnKeepPlaying));
        InputController.SelectedBoostChanged += OnSelectedBoostChanged;
        Own(new Subscription(() => InputController.SelectedBoostChanged -= OnSelectedBoostChanged));
    }

    protected override void Update()
    {
        if (_currentBoardSkin == null) return;
        var seconds = Stage.Clock.Delta;
        _currentBoardSkin.UpdateBoardSkin(seconds);
        var isAway = BoardGameService?.IsPlayerAway == true;
        // The number of hints is limited, so they wait for the player.
        if (isAway) _earlyTap?.Clear();
        else _hints?.Update(seconds);
        _currentBoardSkin.Lid.Node.Active = isAway && VarnoloCoreService.LastGameMatchData?.MatchParameters.IsLevel == true;
        if (_isPlayersTurn && !IsShowingMoves) PlayEarlyTap();
    }

    private void PlayEarlyTap()
    {
        if (_earlyTap?.Take() is { } pit) SlotSelected(pit);
    }

    /// <summary>Announces the winner of a round, if this move tells who has won it.</summary>
    private void ShowRoundWinner(MoveData? move)
    {
        if (VarnoloCoreService.LastGameMatchData is not { } match || !move.TellsRoundWinner(match.MatchParameters, out var hasPlayerWon)) return;
        Skin.ShowRoundWinner(isPlayer: hasPlayerWon, isLastRound: match.IsOverWithRound(hasPlayerWon));
    }

    /// <summary>
    /// Queues a tap on one of the player's pits while the last stones before their turn are still moving, and plays it when
    /// the board is at rest. A tap on another pit replaces it, and a second tap on the same pit cancels it.
    /// </summary>
    private bool TryQueueTap(int slotIndex)
    {
        var isOwnPit = slotIndex < BoardStateData.PlayerStore;
        if (!isOwnPit || InputController.SelectedBoost != null) return false;
        var match = VarnoloCoreService.LastGameMatchData;
        if (match == null || match.IsLocalMode() || match.IsMatchCompleted() || !IsPlayerNext(match)) return false;
        var lesson = TutorialStepManager.For(match.MatchParameters);
        var isRefusedByLesson = lesson?.ValidateSlotInput(slotIndex) == false;
        if (isRefusedByLesson) return false;
        // Newcomers often tap twice by mistake. In a lesson, a second tap therefore doesn't cancel the first. After a boost, it does nothing: it would sow the
        // boost's target before the lesson explains why.
        var isLessonPointing = lesson?.ShouldBlockInput == true;
        if (isLessonPointing && HasUsedBoost(match)) return true;
        if (isLessonPointing) _earlyTap!.Set(slotIndex);
        else _earlyTap!.Toggle(slotIndex);
        return true;
    }

    /// <summary>Whether a boost was used in the current turn.</summary>
    private static bool HasUsedBoost(MatchData match) =>
        match.TryGetLastTurn(out var turn) && turn.Moves.Any(static move => move.MovePlayed.MoveData is BoostMoveData);

    private bool IsPlayerNext(MatchData match)
    {
        // The match runs ahead of the display and may already be in the next round.
        var isShownRoundCurrent = match.PlayedRounds.Count == _round + 1;
        return isShownRoundCurrent
            && match.FindNextPlayer() == match.MatchParameters.PlayerId
            && match.TryGetLastTurn(out var turn)
            && !turn.IsRoundDecided();
    }

    private void OnStartMatch(string? boardSkin)
    {
        _currentBoardSkin?.Node.Destroy();
        var mold = boardSkin != null && _boardSkins.TryGetValue(boardSkin, out var found) ? found : _boardSkins.Values.First();
        var skin = mold.Instantiate(Node).Get<BoardSkin>()!;
        skin.Node.Add(new BoardTurn(Turned));
        _currentBoardSkin = skin;
        _earlyTap = new(skin);
        foreach (var slot in skin.Slots) slot.StoneAgentPool = StoneAgentPool;
        var hints = new BoardHints(skin, VarnoloCoreService, AreStonesMoving);
        _hints = hints;
        skin.Init(SlotSelected, hints.PointAt);
        skin.Lid.Clicked = () => BoardGameService?.IsPaused = false;
        OnSlotsReady?.Invoke();
    }

    private void BeginTurn(string? playerId)
    {
        _willSowCapture = false;
        _hints?.ResetHints();
        var match = VarnoloCoreService.LastGameMatchData;
        if (match == null || !match.TryGetLastBoardState(out var board))
        {
            Log.Error("[BoardController] Failed to get match parameters/data/turn.");
            return;
        }
        var parameters = match.MatchParameters;
        _isPlayersTurn = playerId == parameters.PlayerId;
        if (_isPlayersTurn)
        {
            Skin.SetPlayerTurn();
            TutorialStepManager.For(parameters)?.BeginTurn(match);
        }
        else Skin.SetOpponentTurn();
        _hints?.ShowHints(board, playerId, parameters);
    }

    private bool IsLocalPlayer(string? playerId) => VarnoloCoreService.TryGetMatchParameters(out var parameters) && playerId == parameters.PlayerId;

    private void HandleInvalidTap(int slotIndex)
    {
        PlayRefusal(slotIndex);
        if (VarnoloCoreService.LastGameMatchData is not { } match) return;
        if (match.TryGetLastTurn(out var turn) && match.TryGetLastBoardState(out var board))
            _hints?.InviteToSow(board, turn.TurnPlayerId, match.MatchParameters);
    }

    private bool WillSowMoveResultInCapture(SowMoveData sow) =>
        VarnoloCoreService.LastGameMatchData is { } match
        && match.TryGetBoardBefore(sow, out var board)
        && CaptureOperations.WillSowMoveResultInCapture(board, sow, sow.PlayerId, match.MatchParameters);

    private void OnStoneLandingRaw(RawStoneLandingData landing)
    {
        // In lessons, highlight the player's store whenever a stone lands in it.
        if (landing.SlotIndex == BoardStateData.PlayerStore && IsInLesson) GetSlotAgent(landing.SlotIndex).ShowStoreHighlight();

        // If the sow ends with a capture, outline each pit that it reaches together with the opposite one.
        if (!_willSowCapture || !BoardStateOperations.IsPlayableSlot(landing.SlotIndex) || !VarnoloCoreService.AreCapturesShown()) return;
        var oppositeSlot = BoardStateOperations.GetOppositeSlotIndex(landing.SlotIndex);
        GetSlotAgent(landing.SlotIndex).PlayCaptureOutlineSlotAnimation(isPassing: !landing.IsLastStone);
        GetSlotAgent(oppositeSlot).PlayCaptureOutlineSlotAnimation(isPassing: !landing.IsLastStone);
    }

    private void OnExtraMoveLanding()
    {
        if (VarnoloCoreService.LastGameMatchData is not { } match || !match.TryGetLastTurn(out var turn)) return;
        var side = BoardStateOperations.GetBoardSideForPlayer(turn.TurnPlayerId, match.MatchParameters);
        GetSlotAgent(BoardStateOperations.GetStoreSlotIndex(side)).ShowStoreHighlight();
    }

    /// <summary>
    /// Removes the winner's ribbon as soon as the player decides to continue. The move itself comes only after the board has appeared again.
    /// </summary>
    private void OnKeepPlaying(KeepPlayingSignal signal)
    {
        if (signal.KeepPlaying) _currentBoardSkin?.HideRoundWinner();
    }

    private void OnSelectedBoostChanged(string? boostType)
    {
        if (boostType != null) _earlyTap?.Clear();
        _hints?.SetActiveBoost(boostType);
    }

    private void PlayRefusal(int slotIndex)
    {
        GetSlotAgent(slotIndex).PlayRefusal();
        _refusalNoise.Play();
    }
}
