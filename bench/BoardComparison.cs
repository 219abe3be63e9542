using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;

namespace Bench;

/// <summary>Counts what has happened in all compared matches.</summary>
sealed class BoardComparisonTally
{
    public int Sows, Captures, Draws;
}

/// <summary>A random match that is played on the older and the newer board at the same time.</summary>
sealed class BoardComparison
{
    private const string Me = "me", Other = "other";
    private const int MaxMoves = 1000, MaxUpdates = 100;

    private readonly Random _random;
    private readonly BoardComparisonTally _tally;
    private readonly int _target;
    private readonly MatchStateService _newerBoard = new();
    private readonly MatchData _match;
    private readonly BoardRules _olderRules;
    private BoardState _olderBoard;
    private bool _isOver;

    public BoardComparison(LevelParameters level, Random random, BoardComparisonTally tally)
    {
        _random = random;
        _tally = tally;
        var row = level.Populate(level.Level ?? 0);
        _target = row.WinTargetScore;
        var ownPits = FillPits(row.Player1Board);
        var otherPits = FillPits(row.Player2Board);
        var hasCaptures = level.LeftOutRule != MatchModifierType.CaptureMode;
        var hasExtraMoves = level.LeftOutRule != MatchModifierType.ExtraMoveMode;
        var starter = random.Next(2) == 0 ? Me : Other;

        var modifiers = new List<IMatchModifier>();
        if (hasCaptures) modifiers.Add(new CaptureModifier());
        if (hasExtraMoves) modifiers.Add(new ExtraMoveModifier());
        _newerBoard.StartMatch(new()
        {
            PlayerId = Me,
            OpponentId = Other,
            StartingPlayerId = starter,
            RoundParameters =
            [
                new() { BoardLayout = new CustomBoardLayout([.. ownPits, row.Player1Store, .. otherPits, row.Player2Store]), TargetScore = _target },
            ],
            DrawAddStonesLayout = new RandomBoardLayout(1, 2),
            MatchModifiers = modifiers,
            GameMode = GameModeType.PvP,
        });
        UpdateNewerBoard();
        _match = _newerBoard.CurrentMatchData!;

        _olderRules = new() { HasCaptures = hasCaptures, HasFreeTurns = hasExtraMoves };
        _olderRules.Configure(new() { Player1Id = Me, Player2Id = Other });
        // Copy the stones only after the match has started, because the newer engine adds some if the starting player has none to sow.
        var counts = CountNewerBoard();
        _olderBoard = new(starter, ReadSide(counts[..BoardState.SlotsPerSide]), ReadSide(counts[BoardState.SlotsPerSide..]), 0);
    }

    private bool HasNewerBoardEnded => _newerBoard.GetCurrentPhase() == RoundPhase.None;

    /// <summary>Plays the match. Returns the first difference between the boards, or null.</summary>
    public string? Play()
    {
        for (var moves = 0; moves < MaxMoves; moves++)
        {
            if (PlayMove() is { } difference) return difference;
            if (_isOver) return null;
        }
        return "it doesn't end within 1,000 moves";
    }

    /// <summary>Makes a random move on both boards and returns the first difference, or null.</summary>
    private string? PlayMove()
    {
        if (HasNewerBoardEnded) return "the newer board has ended";
        if (!_match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != _olderBoard.ActivePlayerId)
            return $"it's the turn of {turn?.TurnPlayerId} on the newer board and of {_olderBoard.ActivePlayerId} on the older one";
        var player = _olderBoard.ActivePlayerId!;
        var firstSlot = _olderRules.SideOf(player) * BoardState.SlotsPerSide;
        var counts = _olderBoard.ToCounts();
        int[] fullPits = [.. Enumerable.Range(0, BoardState.PitsPerSide).Where(pit => counts[firstSlot + pit] > 0)];
        if (fullPits.Length == 0) return "the next player has no stones to sow";
        var pit = fullPits[_random.Next(fullPits.Length)];

        var olderSteps = _olderRules.Play(_olderBoard, new(player, pit));
        if (!_newerBoard.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = player, SlotIndex = firstSlot + pit })))
            return "the newer board rejects a sow";
        var newerMoves = _match.PlayedRounds[^1].Turns[^1].Moves;
        UpdateNewerBoard();
        Interlocked.Increment(ref _tally.Sows);
        if (CompareSteps(newerMoves, olderSteps) is { } difference) return difference;
        _olderBoard = olderSteps[^1].State;
        return CompareEnd();
    }

    /// <summary>Compares the boards after the sow, and after the capture if there is one.</summary>
    private string? CompareSteps(List<ProcessedMove> newerMoves, List<BoardStep> olderSteps)
    {
        var sowIndex = newerMoves.FindLastIndex(static move => move.MoveType == MoveType.Sow);
        if (!Count(newerMoves[sowIndex].ResultingBoardState).SequenceEqual(olderSteps[0].State.ToCounts())) return "a sow differs";
        var newerCapture = newerMoves.Skip(sowIndex).FirstOrDefault(static move => move.MoveType == MoveType.Capture);
        var olderCaptureIndex = olderSteps.FindIndex(static step => step.Kind == BoardStepKind.Capture);
        if (newerCapture == null) return olderCaptureIndex < 0 ? null : "only one board captures";
        if (olderCaptureIndex < 0) return "only one board captures";
        Interlocked.Increment(ref _tally.Captures);
        var isSame = Count(newerCapture.ResultingBoardState).SequenceEqual(olderSteps[olderCaptureIndex].State.ToCounts());
        return isSame ? null : "a capture differs";
    }

    /// <summary>Checks that the match has ended on both boards with the same winner, or on neither.</summary>
    private string? CompareEnd()
    {
        if (BoardVerdict.Judge(_olderBoard, _target) is not { } verdict) return HasNewerBoardEnded ? "only the newer board has ended" : null;
        if (verdict.IsTie)
        {
            Interlocked.Increment(ref _tally.Draws);
            if (HasNewerBoardEnded) return "a draw ends the match on the newer board";
            CopyAddedStones();
            return null;
        }
        if (!HasNewerBoardEnded) return $"only the older board has ended: {string.Join(' ', _olderBoard.ToCounts())} for {_target}";
        _isOver = true;
        var newerWinner = _match.TryGetEnd(out var end) ? (end.MovePlayed.MoveData as EndMatchMoveData)?.WinningPlayerId : null;
        var olderWinner = _olderRules.PlayerAt(verdict.Winner!.Value);
        return newerWinner == olderWinner ? null : $"{newerWinner} wins on the newer board and {olderWinner} on the older one";
    }

    /// <summary>After a draw, each board adds its own random stones, so copies the newer board's stones to the older one.</summary>
    private void CopyAddedStones()
    {
        int[] addedStones = [.. CountNewerBoard().Zip(_olderBoard.ToCounts(), static (after, before) => after - before)];
        _olderBoard = BoardRules.AddStones(_olderBoard, addedStones, ["Pebble", "Pebble"]).State;
    }

    /// <summary>Lets the newer board play everything that follows from the last move.</summary>
    private void UpdateNewerBoard()
    {
        for (var update = 0; update < MaxUpdates && !HasNewerBoardEnded && !_newerBoard.IsWaitingForMove; update++) _newerBoard.Update();
    }

    private int[] CountNewerBoard() => _match.TryGetLastBoardState(out var board) ? Count(board) : [];

    private static int[] Count(BoardStateData board) => [.. board.Slots.Select(static slot => slot.StoneCount)];

    private static BoardStatePlayerSlots ReadSide(int[] counts) =>
        BoardStatePlayerSlots.Of(counts[..BoardState.PitsPerSide], counts[BoardState.PitsPerSide], null);

    /// <summary>Returns the number of stones in each pit of a side. It is random where the level doesn't specify it.</summary>
    private int[] FillPits(int[]? pits)
    {
        var filled = new int[BoardState.PitsPerSide];
        for (var pit = 0; pit < filled.Length; pit++)
        {
            var isSpecified = pits != null && pit < pits.Length && pits[pit] >= 0;
            filled[pit] = isSpecified ? pits![pit] : _random.Next(3, 7);
        }
        return filled;
    }
}
