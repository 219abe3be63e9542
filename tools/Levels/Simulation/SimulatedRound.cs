using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Levels.Simulation;

/// <summary>One round of a simulated match, from the first board to the last.</summary>
internal sealed class SimulatedRound
{
    private readonly MatchParameters _parameters;
    private readonly RoundParameters _round;
    private readonly SimulatedSide _player;
    private readonly SimulatedSide _opponent;
    private readonly int _maxChances;
    private readonly bool _bringsTakeOne;
    private readonly bool _hasPlayerBegun;

    /// <summary>The side whose turn it is.</summary>
    private SimulatedSide _side;
    private CountedBoard _board;

    /// <summary>The current target. It rises each time the player continues the round.</summary>
    private int _target;

    /// <summary>Whether the take-one boost is available again for the rest of the turn, because the round was decided or drawn in it.</summary>
    private bool _refillsTakeOne;
    private bool _hasEmptySide;
    private int[]? _firstBoard;

    /// <param name="match">The match, to which the round is added.</param>
    /// <param name="maxChances">How many times the player may continue the round after losing it.</param>
    public SimulatedRound(MatchData match, SimulatedSide player, SimulatedSide opponent, int maxChances)
    {
        _parameters = match.MatchParameters;
        _player = player;
        _opponent = opponent;
        _maxChances = maxChances;
        _bringsTakeOne = _parameters.PlayerMatchInventory?.CountOf(BoostType.TakeOne) > 0;
        _hasPlayerBegun = StartingPlayerModifier.FindStartingPlayer(match) == _parameters.PlayerId;

        match.PlayedRounds.Add(new RoundData(match.PlayedRounds.Count));
        _round = match.CurrentRoundParameters;
        _target = _round.TargetScore;
        player.BeginRound(match, opponent);
        opponent.BeginRound(match, player);
        _side = _hasPlayerBegun ? player : opponent;
        _board = CountedBoard.Of(BoardStateBuilder.GetStartingSlotCounts(_round.BoardLayout, _side.BoardSide));
    }

    public string? Winner { get; private set; }

    /// <inheritdoc cref="MatchSimulator.Chances"/>
    public List<(int Behind, bool IsWon)> Chances { get; } = [];

    public void Play()
    {
        while (PlayMove()) { }
        _side.EndTurn();
        if (Chances.Count > 0 && Winner == _parameters.PlayerId) Chances[^1] = Chances[^1] with { IsWon = true };
    }

    public RoundCourse GetCourse() => new(
        _player.Moves, _opponent.Moves, _player.SownStones + _opponent.SownStones, _player.CollectedStones, _opponent.Boosts, _opponent.Habits, _player.Sows,
        _hasPlayerBegun, _firstBoard);

    public EndRoundMoveData GetResult() => new()
    {
        PlayerScore = _board[BoardStateData.PlayerStore],
        OpponentScore = _board[BoardStateData.OpponentStore],
        TargetScore = _round.TargetScore,
        PlayerExtraMoveCount = _player.ExtraMoves,
        PlayerCaptureMoveCount = _player.Captures,
        OpponentExtraMoveCount = _opponent.ExtraMoves,
        OpponentCaptureMoveCount = _opponent.Captures,
        HasEmptySide = _hasEmptySide,
    };

    /// <summary>Plays the next move. Returns false if it has ended the round.</summary>
    private bool PlayMove()
    {
        if (_side == _player) _firstBoard ??= _board.ToCounts();
        var boardBefore = _board;
        var move = _side.Choose(_board);
        _board = move.Board;
        var isDecidedOrDrawn = move.Turn.Has(TurnEvents.Over);
        if (_bringsTakeOne && isDecidedOrDrawn) _refillsTakeOne = true;
        if (_refillsTakeOne) ResetTakeOneHandler.Refill(_parameters);

        var goesOn = move.Turn.GoesOn;
        if (isDecidedOrDrawn)
        {
            _hasEmptySide = !move.Turn.Has(TurnEvents.ScoreVictory);
            Winner = move.Turn.Has(TurnEvents.OwnVictory) ? _side.PlayerId : _parameters.GetOtherPlayer(_side.PlayerId);
            var isDraw = _hasEmptySide && _board[BoardStateData.PlayerStore] == _board[BoardStateData.OpponentStore];
            if (isDraw)
            {
                AddStones(_parameters.DrawAddStonesLayout);
            }
            else
            {
                var canContinue = Winner != _parameters.PlayerId && Chances.Count < _maxChances;
                if (!canContinue) return false;
                ContinueLostRound();
                if (HasEarnedExtraMove(boardBefore, move.Slot)) goesOn = true;
            }
        }
        if (!goesOn) BeginNextTurn();
        return true;
    }

    private void BeginNextTurn()
    {
        _side.EndTurn();
        _refillsTakeOne = false;
        _side = _side == _player ? _opponent : _player;
    }

    /// <summary>Adds stones to the board and raises the target, as if the player had used a token.</summary>
    private void ContinueLostRound()
    {
        var modifier = (KeepPlayingModifier)_parameters.FindModifier(MatchModifierType.KeepPlaying)!;
        var increment = modifier.GetTargetIncrement(attemptIndex: Chances.Count);
        Chances.Add((_board[BoardStateData.OpponentStore] - _board[BoardStateData.PlayerStore], IsWon: false));
        AddStones(modifier.AddStonesLayout);
        _target = KeepPlayingMoveHandler.RaiseTarget(_board[BoardStateData.OpponentStore], _target, _target + increment);
        _player.ContinueRound(_target);
        _opponent.ContinueRound(_target);
    }

    private void AddStones(BoardLayout? layout) => _board = _board.Plus(BoardStateBuilder.GetAddedSlotCounts(_board.ToCounts(), layout));

    /// <summary>Whether the sow of this pit ended in a store, in a match with extra moves.</summary>
    private bool HasEarnedExtraMove(CountedBoard boardBefore, int pit)
    {
        boardBefore.Sow(pit, out var landing);
        return !BoardStateOperations.IsPlayableSlot(landing) && _parameters.FindModifier(MatchModifierType.ExtraMoveMode) != null;
    }
}
