namespace Varnolo.Match.Engine;

/// <summary>Counts the rounds that each side has won.</summary>
internal static class MatchScore
{
    /// <summary>Whether one side has won so many rounds that the remaining ones no longer matter.</summary>
    public static bool HasPlayerWonMajority(MatchData match) => HasPlayerWonMajority(match.MatchParameters, GetResults(match));

    public static bool HasPlayerWonMajority(MatchParameters parameters, IReadOnlyList<EndRoundMoveData> results)
    {
        var rounds = parameters.RoundParameters.Length;
        var (playerWins, opponentWins) = CountWins(results);
        return rounds >= 2 && Math.Max(playerWins, opponentWins) > rounds / 2;
    }

    public static List<EndRoundMoveData> GetResults(MatchData match) =>
        [.. match.PlayedRounds.SelectMany(static round => round.Turns).SelectMany(static turn => turn.Moves)
            .Select(static move => move.MovePlayed.MoveData).OfType<EndRoundMoveData>()];

    public static (int Player, int Opponent) CountWins(IReadOnlyList<EndRoundMoveData> results) =>
        (results.Count(static result => result.PlayerScore > result.OpponentScore),
         results.Count(static result => result.OpponentScore > result.PlayerScore));

    public static string? GetWinner(MatchData match, IReadOnlyList<EndRoundMoveData> results)
    {
        var lastRoundWinner = match.TryGetLastTurn(out var turn)
            ? turn.Moves.Select(static move => move.MovePlayed.MoveData).OfType<VictoryMoveData>().LastOrDefault()?.WinningPlayerId
            : null;
        var winner = GetWinner(match.MatchParameters, results, lastRoundWinner);
        var (playerWins, opponentWins) = CountWins(results);
        Log.Info($"[MatchStateService] Winner ({winner}) ({playerWins} vs {opponentWins})");
        return winner;
    }

    /// <summary>
    /// Returns the match's winner: the player who has won more rounds. If both have won equally many, the stones of all rounds decide, then the last round.
    /// </summary>
    public static string? GetWinner(MatchParameters parameters, IReadOnlyList<EndRoundMoveData> results, string? lastRoundWinner)
    {
        var (playerScore, opponentScore) = CountWins(results);
        if (playerScore == opponentScore)
        {
            playerScore = results.Sum(static result => result.PlayerScore);
            opponentScore = results.Sum(static result => result.OpponentScore);
        }
        return playerScore == opponentScore ? lastRoundWinner : playerScore > opponentScore ? parameters.PlayerId : parameters.OpponentId;
    }
}
