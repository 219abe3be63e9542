using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>Queries about a match: its current state, its history and what can follow.</summary>
public static class MatchOperations
{
    public static bool TryGetLastRound(this MatchData? match, [NotNullWhen(true)] out RoundData? round)
    {
        round = match is { PlayedRounds: [.., var last] } ? last : null;
        return round != null;
    }

    /// <summary>Finds the last turn of the last round. Returns false if that round has no turns yet, even if earlier rounds have some.</summary>
    public static bool TryGetLastTurn(this MatchData? match, [NotNullWhen(true)] out TurnData? turn)
    {
        turn = match is { PlayedRounds: [.., { Turns: [.., var last] }] } ? last : null;
        return turn != null;
    }

    public static bool TryGetLastMove(this MatchData? match, [NotNullWhen(true)] out ProcessedMove? move)
    {
        move = match.TryGetLastTurn(out var turn) && turn.Moves is [.., var last] ? last : null;
        return move != null;
    }

    public static bool TryGetLastBoardState(this MatchData? match, [NotNullWhen(true)] out BoardStateData? board)
    {
        board = match.TryGetLastTurn(out var turn) ? turn.GetBoardBefore(turn.Moves.Count) : null;
        return board != null;
    }

    public static bool TryGetBoardStateBeforeLastMove(this MatchData? match, [NotNullWhen(true)] out BoardStateData? board)
    {
        board = match.TryGetLastTurn(out var turn) ? turn.GetBoardBefore(turn.Moves.Count - 1) : null;
        return board != null;
    }

    /// <summary>The board on which the turn's move with this index was made.</summary>
    public static BoardStateData GetBoardBefore(this TurnData turn, int moveIndex) =>
        moveIndex > 0 ? turn.Moves[moveIndex - 1].ResultingBoardState : turn.BoardStateData;

    /// <summary>The board on which a move of the last round was made, whatever has happened since.</summary>
    public static bool TryGetBoardBefore(this MatchData? match, MoveData moveData, [NotNullWhen(true)] out BoardStateData? board)
    {
        board = null;
        if (!match.TryGetLastRound(out var round)) return false;
        for (var i = round.Turns.Count - 1; i >= 0; i--)
        {
            var turn = round.Turns[i];
            var moveIndex = turn.Moves.FindLastIndex(move => ReferenceEquals(move.MovePlayed.MoveData, moveData));
            if (moveIndex < 0) continue;
            board = turn.GetBoardBefore(moveIndex);
            return true;
        }
        return false;
    }

    /// <summary>The stones in a player's store, or −1 before there is a board.</summary>
    public static int TryGetStoreStoneCount(string? playerId, MatchData match) =>
        match.TryGetLastBoardState(out var board) ? BoardStateOperations.GetPlayerStoreCount(board, match.MatchParameters, playerId) : -1;

    public static bool TryGetRoundModifier(string? name, MatchData? match, int roundIndex, [NotNullWhen(true)] out RoundModifier? modifier)
    {
        modifier = null;
        var rounds = match?.MatchParameters.RoundParameters ?? [];
        if (string.IsNullOrEmpty(name) || roundIndex < 0 || roundIndex >= rounds.Length) return false;
        modifier = rounds[roundIndex].RoundModifiers?.Find(candidate => candidate.Name == name);
        return modifier != null;
    }

    public static bool TurnContainsMove(this TurnData turn, string moveType, [NotNullWhen(true)] out ProcessedMove? move)
    {
        move = null;
        foreach (var candidate in turn.Moves)
        {
            if (candidate.MoveType != moveType) continue;
            move = candidate;
            return true;
        }
        return false;
    }

    public static bool TurnContainsBoost(this TurnData? turn, string boostType)
    {
        if (turn == null) return false;
        foreach (var move in turn.Moves)
            if (move.MovePlayed.MoveData is BoostMoveData boost && boost.BoostType == boostType) return true;
        return false;
    }

    /// <summary>Whether a match has this mode. Before the first match, when there is none, the mode counts as local.</summary>
    public static bool IsGameMode(this MatchData? match, string gameMode) => (match?.MatchParameters.GameMode ?? GameModeType.Local) == gameMode;

    public static bool IsLocalMode(this MatchData? match) => match.IsGameMode(GameModeType.Local);

    /// <summary>Whether this player plays on this machine. In a local match, both do.</summary>
    public static bool IsPlayedHere(this MatchData match, string? playerId) => match.IsLocalMode() || playerId == match.MatchParameters.PlayerId;

    public static bool IsPvPMode(this MatchData? match) => match.IsGameMode(GameModeType.PvP);

    public static int GetRoundExtraMovesForPlayer(this RoundData round, string? playerId) =>
        round.Count<ExtraMoveData>(data => data.TurnPlayerId == playerId);

    public static int GetRoundCaptureMovesForPlayer(this RoundData round, string? playerId) =>
        round.Count<CaptureMoveData>(data => data.CapturingPlayerId == playerId);

    public static int GetRoundBoostMovesForPlayer(this RoundData round, string? playerId) =>
        round.Count<BoostMoveData>(data => data.PlayerId == playerId);

    /// <summary>Whether the turn's last sow has earned an extra move: it ended in the player's own store, and the match has extra moves.</summary>
    internal static bool HasEarnedExtraMove(this TurnData turn, MatchData match)
    {
        var hasExtraMoves = match.MatchParameters.FindModifier(MatchModifierType.ExtraMoveMode) != null;
        return hasExtraMoves && turn.HasSownIntoStore(match);
    }

    /// <summary>Whether the turn's last sow ended in the player's own store.</summary>
    internal static bool HasSownIntoStore(this TurnData turn, MatchData match)
    {
        var index = turn.Moves.FindLastIndex(static move => move.MoveType == MoveType.Sow);
        return index >= 0
            && turn.Moves[index].MovePlayed.MoveData is SowMoveData sow
            && ExtraMoveOperations.WillSowMoveResultInExtraMove(turn.GetBoardBefore(index), sow, sow.PlayerId, match.MatchParameters);
    }

    /// <summary>Whether the turn player's last move was a boost, ignoring the moves that resulted from it.</summary>
    internal static bool HasJustBoosted(this TurnData turn) =>
        turn.Moves.FindLast(static move => InTurnPhase.IsTurnMove(move.MoveType))?.MoveType == MoveType.Boost;

    /// <summary>The player who moves next if the round goes on. The board may still be showing the last move.</summary>
    public static string? FindNextPlayer(this MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn)) return null;
        var isTimeUp = turn.TurnContainsMove(MoveType.TurnTimedOut, out _);
        var hasSown = turn.TurnContainsMove(MoveType.Sow, out _);
        var isOver = isTimeUp || hasSown && !turn.HasEarnedExtraMove(match);
        return isOver ? match.MatchParameters.GetOtherPlayer(turn.TurnPlayerId) : turn.TurnPlayerId;
    }

    /// <summary>Whether the turn has decided the round, and the player hasn't continued it since.</summary>
    public static bool IsRoundDecided(this TurnData turn) => turn.IsRoundDecided(static winner => !string.IsNullOrEmpty(winner));

    /// <summary>
    /// Whether the local player has just lost the round and has a token to continue it. Never in a match between bots,
    /// where nobody could answer the offer.
    /// </summary>
    public static bool CanKeepPlayingBeUsed(this MatchData match)
    {
        var parameters = match.MatchParameters;
        return parameters.GameMode != GameModeType.Bot
            && parameters.FindModifier(MatchModifierType.KeepPlaying) != null
            && parameters.PlayerMatchInventory?.CountOf(BoostType.KeepPlayingToken) > 0
            && match.TryGetLastTurn(out var turn)
            && turn.IsRoundDecided(winner => winner == parameters.OpponentId);
    }

    /// <summary>Whether the turn has decided the round for a winner that the filter accepts, and the player hasn't continued it since.</summary>
    internal static bool IsRoundDecided(this TurnData turn, Func<string?, bool> winnerFilter)
    {
        for (var i = turn.Moves.Count - 1; i >= 0; i--)
        {
            var move = turn.Moves[i];
            if (move.MoveType == MoveType.KeepPlaying) return false;
            if (move.MovePlayed.MoveData is VictoryMoveData victory && winnerFilter(victory.WinningPlayerId)) return true;
        }
        return false;
    }

    private static int Count<T>(this RoundData round, Func<T, bool> isCounted) where T : MoveData =>
        round.Turns.Sum(turn => turn.Moves.Count(move => move.MovePlayed.MoveData is T data && isCounted(data)));
}
