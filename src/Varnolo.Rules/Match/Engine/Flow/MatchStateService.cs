/*
 * Runs a match on a history of moves: steps add moves to the last turn, and the phases read the
 * latest move to tell whether they are complete and what can follow. StartMatch must come first,
 * since it creates the match data and enters the first phase. After that, repeated calls of Update
 * drive the state machine, whose phases call back into the internal methods here to create rounds
 * and turns, apply the rules and close a round. Submitted moves come in through TrySubmitMove, and
 * the next Update reacts to what they left in the history.
 */
using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

/// <summary>Owns the current match: decides which moves are legal, records them and advances the rounds.</summary>
public interface IMatchStateService : IService
{
    /// <summary>The current match, or the last one.</summary>
    MatchData? CurrentMatchData { get; }
    MatchModifierHandlerRegistry MatchModifierHandlerRegistry { get; }
    RuleHandlerRegistry RuleHandlerRegistry { get; }

    /// <summary>Raised for every move as soon as it happens. The core match service passes the moves on when they can be shown.</summary>
    event Action<ProcessedMove>? OnMove;
    event Action<RoundPhase, RoundPhase>? OnRoundPhaseChanged;

    /// <summary>True while the turn player can move and hasn't done so.</summary>
    bool IsWaitingForMove { get; }

    void StartMatch(MatchParameters parameters);
    bool CanSubmitMove(Move move);
    /// <summary>
    /// Returns true also for a cheat that is accepted but played only later, so true doesn't mean
    /// that OnMove has been raised.
    /// </summary>
    bool TrySubmitMove(Move move);
    RoundPhase GetCurrentPhase();
    void Update();
    void AddTurnTimedOutMove();
    bool CanAbortMatch(string? playerId);
    bool TryAbortMatch(string? playerId, string reason);
}

public sealed class MatchStateService : BaseService, IMatchStateService
{
    private static readonly MatchModifierHandlerRegistry NoModifiers = new(modifiers: null);

    private readonly MatchStateMachine _matchStateMachine;
    private readonly MoveHandlerRegistry _moveHandlerRegistry = new();
    private Move? _waitingCheat;

    public MatchStateService() : base(autoInitialize: false)
    {
        _matchStateMachine = new(this);
        _matchStateMachine.OnPhaseChanged += (previous, current) => OnRoundPhaseChanged?.Invoke(previous, current);
    }

    public MatchData? CurrentMatchData { get; private set; }
    public MatchModifierHandlerRegistry MatchModifierHandlerRegistry { get; private set; } = NoModifiers;
    public RuleHandlerRegistry RuleHandlerRegistry { get; private set; } = new(NoModifiers, parameters: null);

    public event Action<ProcessedMove>? OnMove;
    public event Action<RoundPhase, RoundPhase>? OnRoundPhaseChanged;

    /// <summary>
    /// The phase can be InTurn only after StartMatch has set the match data, hence the
    /// null-forgiving operator. Once a sow is recorded, this turns false, although the phase
    /// changes only with the next Update.
    /// </summary>
    public bool IsWaitingForMove => GetCurrentPhase() == RoundPhase.InTurn && !_matchStateMachine.IsComplete(CurrentMatchData!);

    protected override Task OnInitialize() => Task.CompletedTask;

    public void StartMatch(MatchParameters parameters)
    {
        MatchModifierHandlerRegistry = new(parameters.MatchModifiers);
        RuleHandlerRegistry = new(MatchModifierHandlerRegistry, parameters);
        CurrentMatchData = new(parameters);
        _waitingCheat = null;
        // Comes last, because it enters SetupRound at once: that calls CreateRound, which reads
        // the match data and raises the first moves to listeners.
        _matchStateMachine.Begin();
    }

    public RoundPhase GetCurrentPhase() => _matchStateMachine.CurrentState;

    public bool CanSubmitMove(Move move)
    {
        if (GetCurrentPhase() == RoundPhase.None || !CurrentMatchData.TryGetLastBoardState(out var board)) return false;
        // An abort can come from either player in any running phase. Moves that aren't listed need
        // an open turn, the turn player's id and the handler's consent.
        return move.MoveType switch
        {
            MoveType.AbortMatch => CanAbortMatch(move.MoveData?.PlayerId),
            MoveType.VictoryCheat => true,
            MoveType.Inventory => CanPlay(),
            MoveType.KeepPlaying => GetCurrentPhase() == RoundPhase.EndRound && CanPlay(),
            _ => IsWaitingForMove && IsTurnOf(move.MoveData?.PlayerId) && CanPlay(),
        };

        bool CanPlay() => _moveHandlerRegistry.GetHandlerForMove(move.MoveType).CanPlay(board, CurrentMatchData!, move.MoveData);
    }

    public bool TrySubmitMove(Move move)
    {
        if (move.MoveType == MoveType.AbortMatch)
        {
            if (move.MoveData is AbortMatchMoveData abort) return TryAbortMatch(abort.AbortingPlayerId, abort.AbortReason ?? "");
            return TryAbortMatch(move.MoveData?.PlayerId, "User aborted match");
        }
        if (!CanSubmitMove(move)) return false;

        // Delay this cheat until a player can move. In any other phase, the match couldn't continue after it.
        if (move.MoveType == MoveType.VictoryCheat && !IsWaitingForMove) _waitingCheat = move;
        else Play(move);
        return true;
    }

    public void Update()
    {
        if (CurrentMatchData is not { } match || GetCurrentPhase() == RoundPhase.None) return;
        _matchStateMachine.Update(match);
        // Checked after the state machine has moved on, so that a waiting cheat is played in the
        // same call in which the turn opens.
        if (_waitingCheat is { } cheat && IsWaitingForMove)
        {
            _waitingCheat = null;
            Play(cheat);
        }

        // A completed EndRound would have been left above if any phase could follow. With three
        // rounds, a player with two wins has more than 3 / 2 = 1, so SetupRound can't be entered
        // and the match ends without a third round.
        var isRoundOver = GetCurrentPhase() == RoundPhase.EndRound && _matchStateMachine.IsComplete(match);
        if (isRoundOver && !MatchStateMachine.CanEnter(RoundPhase.SetupRound, match)) EndMatch(match);
    }

    /// <summary>
    /// Records the timeout as the turn's move, which completes InTurn, so the next Update applies
    /// the rules. The phase isn't checked here: the caller has to make sure that the match waits
    /// for a move, as TurnTimer does.
    /// </summary>
    public void AddTurnTimedOutMove()
    {
        var timeout = new Move(MoveType.TurnTimedOut, new TimedOutMoveData());
        Record(new ProcessedMove(timeout, LastBoard));
    }

    public bool CanAbortMatch(string? playerId)
    {
        if (playerId == null || CurrentMatchData == null || GetCurrentPhase() == RoundPhase.None) return false;
        var parameters = CurrentMatchData.MatchParameters;
        return playerId == parameters.PlayerId || playerId == parameters.OpponentId;
    }

    public bool TryAbortMatch(string? playerId, string reason)
    {
        if (!CanAbortMatch(playerId) || !CurrentMatchData.TryGetLastTurn(out var turn)) return false;
        var winner = CurrentMatchData!.MatchParameters.GetOtherPlayer(playerId);
        var abortData = new AbortMatchMoveData
        {
            AbortingPlayerId = playerId,
            AbortReason = reason,
            AbortTimestamp = GameClock.UtcNow,
            WinningPlayerId = winner,
        };
        var abort = ProcessedMove.BySystem(MoveType.AbortMatch, abortData, LastBoard);

        // In the history, the abort comes before the end. But listeners hear of the end first, after which the board shows no more moves.
        turn.Moves.Add(abort);
        Record(MoveType.EndMatch, new EndMatchMoveData { WinningPlayerId = winner });
        // Listeners hear of the end while the old phase still holds, and of the abort when the
        // phase is already None.
        _matchStateMachine.End();
        OnMove?.Invoke(abort);
        Log.Info($"[MatchStateService] Match aborted by {playerId}. Winner: {winner}. Reason: {reason}");
        return true;
    }

    internal void CreateRound()
    {
        var match = CurrentMatchData!;
        var parameters = match.MatchParameters;
        var startingPlayer = StartingPlayerModifier.FindStartingPlayer(match);
        var index = match.PlayedRounds.Count;
        var startingSide = BoardStateOperations.GetBoardSideForPlayer(startingPlayer, parameters);
        var stones = BoardStateBuilder.GetStartingSlotCounts(parameters.RoundParameters[index].BoardLayout, startingSide);
        var round = new RoundData(index);
        // Moves are recorded in the last turn, so the round needs its first turn, with the board,
        // before StartMatch or StartRound can be recorded.
        round.Turns.Add(new TurnData(startingPlayer, index: 0, BoardStateBuilder.BuildBoardState(stones)));
        match.PlayedRounds.Add(round);

        // Has to precede StartRound, because PreTurn can't be entered while StartMatch is the
        // latest move.
        if (index == 0) Record(MoveType.StartMatch, new StartMatchMoveData { MatchParameters = parameters });
        Record(MoveType.StartRound, new StartRoundMoveData
        {
            RoundIndex = index,
            HasMultipleRounds = parameters.RoundParameters.Length > 1,
            RoundParamaters = match.CurrentRoundParameters,
            MatchParameters = parameters,
        });
    }

    internal void CreateTurn()
    {
        var match = CurrentMatchData!;
        if (!match.TryGetLastTurn(out var turn)) return;

        // A new round already has its first turn.
        var hasRoundJustStarted = turn.Moves[^1].MoveType == MoveType.StartRound;
        if (!hasRoundJustStarted)
        {
            var nextPlayer = match.MatchParameters.GetOtherPlayer(turn.TurnPlayerId);
            // The last board is read before the new turn is added, so the turn starts from the
            // position that the previous one left. After turn 0 of one player comes turn 1 of the
            // other.
            turn = new TurnData(nextPlayer, turn.Index + 1, LastBoard);
            match.PlayedRounds[^1].Turns.Add(turn);
        }
        Record(MoveType.StartTurn, new StartTurnMoveData { TurnPlayerId = turn.TurnPlayerId, TurnIndex = turn.Index });
    }

    /// <summary>Runs all rules once, in order. If a rule records several moves, the event is only raised for the last one.</summary>
    internal void EvaluateRules()
    {
        var match = CurrentMatchData!;
        foreach (var rule in RuleHandlerRegistry.GetRuleHandlers())
        {
            if (!match.TryGetLastTurn(out var turn) || !rule.CanPlay(match)) continue;
            // Rules get the match, not this service, so a move they add is noticed by the grown
            // count. Unless the round is decided, the latest move then selects the next phase:
            // after ExtraMove the same player moves again, after EndTurn a new turn begins.
            var previousCount = turn.Moves.Count;
            rule.Execute(match);
            if (turn.Moves.Count > previousCount) OnMove?.Invoke(turn.Moves[^1]);
        }
    }

    /// <summary>Gives the turn player another move after the round was continued.</summary>
    internal void AddExtraMove()
    {
        if (CurrentMatchData.TryGetLastTurn(out var turn)) Record(MoveType.ExtraMove, new ExtraMoveData { TurnPlayerId = turn.TurnPlayerId });
    }

    internal void AddContinueMove()
    {
        if (CurrentMatchData.TryGetLastTurn(out var turn)) Record(MoveType.ContinueMove, new ContinueMoveData { TurnPlayerId = turn.TurnPlayerId });
    }

    /// <summary>
    /// The result is computed before the move is added. Once recorded, it completes the EndRound
    /// phase and counts in MatchScore.
    /// </summary>
    internal void AddEndRoundMove() => Record(MoveType.EndRound, RoundResult.Of(CurrentMatchData!, LastBoard));

    private BoardStateData LastBoard =>
        CurrentMatchData.TryGetLastBoardState(out var board)
            ? board
            : throw new InvalidOperationException("[MatchStateService] There is no board before a match starts");

    private bool IsTurnOf(string? playerId) => CurrentMatchData.TryGetLastTurn(out var turn) && turn.TurnPlayerId == playerId;

    private void EndMatch(MatchData match)
    {
        Log.Info("[MatchStateService] The match has finished");
        var results = MatchScore.GetResults(match);
        var winner = MatchScore.GetWinner(match, results);
        Record(MoveType.EndMatch, new EndMatchMoveData { EndRoundMoves = results, WinningPlayerId = winner });
        _matchStateMachine.End();
    }

    private void Play(Move move)
    {
        var played = _moveHandlerRegistry.GetHandlerForMove(move.MoveType).Execute(LastBoard, CurrentMatchData!, move);

        // Items can change in either player's turn, so these moves aren't part of the turn's history.
        if (move.MoveType == MoveType.Inventory) OnMove?.Invoke(played);
        else Record(played);
    }

    private void Record(string moveType, MoveData data) => Record(ProcessedMove.BySystem(moveType, data, LastBoard));

    private void Record(ProcessedMove move)
    {
        if (!CurrentMatchData.TryGetLastTurn(out var turn)) return;
        // Added before the event is raised, so listeners that read the match already find the move
        // in it.
        turn.Moves.Add(move);
        OnMove?.Invoke(move);
    }
}
