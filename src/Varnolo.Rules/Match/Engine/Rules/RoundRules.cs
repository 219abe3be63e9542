using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

// The rules that decide a round.

/// <summary>The round ends when one side has no stones left. The stones on the other side stay there and don't count for anyone.</summary>
internal sealed class EmptyBoardSideHandler : IRuleHandler
{
    private const string NoWinner = "";

    public string MoveType => MoveTypes.EmptyBoardSide;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastBoardState(out var board)
        && (BoardStateOperations.IsSideEmpty(board, BoardSide.PlayerSide) || BoardStateOperations.IsSideEmpty(board, BoardSide.OpponentSide));

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastBoardState(out var board)) return;
        var playerScore = board.Slots[BoardStateData.PlayerStore].StoneCount;
        var opponentScore = board.Slots[BoardStateData.OpponentStore].StoneCount;
        match.Append(MoveType, new EmptyBoardSideMoveData
        {
            EmptySide = BoardStateOperations.IsSideEmpty(board, BoardSide.PlayerSide) ? BoardSide.PlayerSide : BoardSide.OpponentSide,
            WinningPlayerId = FindWinner(match.MatchParameters, playerScore, opponentScore),
            PlayerScore = playerScore,
            OpponentScore = opponentScore,
        });
    }

    /// <summary>Returns the player with more stones, or <see cref="NoWinner"/> for a draw.</summary>
    private static string? FindWinner(MatchParameters parameters, int playerScore, int opponentScore)
    {
        if (playerScore == opponentScore) return NoWinner;
        return playerScore > opponentScore ? parameters.PlayerId : parameters.OpponentId;
    }
}

/// <summary>The turn player wins by reaching the target.</summary>
internal sealed class ScoreVictoryHandler : IRuleHandler
{
    /// <summary>Only identifies the rule. The move that it adds is a <see cref="MoveTypes.ScoreVictory"/>.</summary>
    public string MoveType => MoveTypes.EndRound;

    public bool CanPlay(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return false;
        var stones = BoardStateOperations.GetPlayerStoreCount(board, match.MatchParameters, turn.TurnPlayerId);
        return stones >= match.CurrentRoundParameters.TargetScore;
    }

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        match.Append(MoveTypes.ScoreVictory, new ScoreVictoryMoveData
        {
            WinningPlayerId = turn.TurnPlayerId,
            PlayerScore = board.Slots[BoardStateData.PlayerStore].StoneCount,
            OpponentScore = board.Slots[BoardStateData.OpponentStore].StoneCount,
        });
    }
}

/// <summary>If one side is empty and the stores are equal, it's a draw: new stones are added and the round goes on.</summary>
internal sealed class ScoreDrawHandler : IRuleHandler
{
    public string MoveType => MoveTypes.ScoreDraw;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move) && move.MoveType == MoveTypes.EmptyBoardSide
        && BoardStateOperations.GetScoreDelta(move.ResultingBoardState, match.MatchParameters, match.MatchParameters.PlayerId) == 0;

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastBoardState(out var board)) return;
        if (match.MatchParameters.DrawAddStonesLayout == null) Log.Error("[ScoreDraw] No BoardLayout set for Score Draw");
        var added = BoardStateBuilder.BuildAddedStones(board, match.MatchParameters.DrawAddStonesLayout);
        match.Append(MoveType, new ScoreDrawMoveData { AddStonesBoardState = added }, board.PlusStones(added));
    }
}

/// <summary>A player who leaves loses the round.</summary>
internal sealed class AbortMatchHandler : IRuleHandler
{
    private const int NoScore = -1;

    public string MoveType => MoveTypes.AbortMatch;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastMove(out var move) && move.MoveType == MoveType
        && match.TryGetLastTurn(out var turn) && !turn.TurnContainsMove(MoveTypes.EndRound, out _);

    public void Execute(MatchData match)
    {
        if (!match.TryGetLastMove(out var move) || move.MovePlayed.MoveData is not AbortMatchMoveData abort)
        {
            Log.Error("[AbortMatch] Invalid AbortMatchMoveData");
            return;
        }
        var winner = match.MatchParameters.GetOtherPlayer(abort.AbortingPlayerId);
        match.Append(MoveTypes.ScoreVictory, new ScoreVictoryMoveData { WinningPlayerId = winner, PlayerScore = NoScore, OpponentScore = NoScore });
        match.Append(MoveTypes.EndRound, RoundResult.Of(match, playerScore: NoScore, opponentScore: NoScore));
        Log.Info($"[AbortMatch] Added ScoreVictory and EndRound moves - Winner: {winner} Aborter: {abort.AbortingPlayerId}");
    }
}

/// <summary>
/// Players who brought the take-one boost can use it again in the next round, or when a drawn round goes on. Unlike the other rules, this one records no move.
/// </summary>
internal sealed class ResetTakeOneHandler : IRuleHandler
{
    public string MoveType => MoveTypes.ResetTakeOne;

    public bool CanPlay(MatchData match) =>
        match.TryGetLastTurn(out var turn)
        && (turn.TurnContainsMove(MoveTypes.EmptyBoardSide, out _) || turn.TurnContainsMove(MoveTypes.ScoreVictory, out _));

    public void Execute(MatchData match)
    {
        Refill(match.MatchParameters.PlayerMatchInventory);
        // A player who has lost may be able to continue the same round. Then the opponent doesn't get the boost back yet.
        var isPlayerDeciding = match.CanKeepPlayingBeUsed();
        if (!isPlayerDeciding) Refill(match.MatchParameters.OpponentMatchInventory);
    }

    internal static void Refill(MatchParameters parameters)
    {
        Refill(parameters.PlayerMatchInventory);
        Refill(parameters.OpponentMatchInventory);
    }

    private static void Refill(MatchInventory? inventory)
    {
        if (inventory?.Find(BoostType.TakeOne) is { } item) item.Count = 1;
    }
}
