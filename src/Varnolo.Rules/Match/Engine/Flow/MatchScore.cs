namespace Varnolo.Match.Engine;

/// <summary>Counts the rounds that each side has won.</summary>
internal static class MatchScore
{
    /// <summary>Whether one side has won so many rounds that the remaining ones no longer matter.</summary>
    public static bool HasPlayerWonMajority(MatchData match) => HasPlayerWonMajority(match.MatchParameters, GetResults(match));

    public static bool HasPlayerWonMajority(MatchParameters parameters, IReadOnlyList<EndRoundMoveData> results)
    {
        var rounds = parameters.RoundParameters.Length;
        if (rounds < 2) return false;
        var (playerWins, opponentWins) = CountWins(results);
        return Math.Max(playerWins, opponentWins) > rounds / 2;
    }

    /// <summary>The result of each round that has ended.</summary>
    public static List<EndRoundMoveData> GetResults(MatchData match)
    {
        var moves = match.PlayedRounds.SelectMany(static round => round.Turns).SelectMany(static turn => turn.Moves);
        return [.. moves.Select(static move => move.MovePlayed.MoveData).OfType<EndRoundMoveData>()];
    }

    public static (int Player, int Opponent) CountWins(IReadOnlyList<EndRoundMoveData> results)
    {
        var playerWins = results.Count(static result => result.PlayerScore > result.OpponentScore);
        var opponentWins = results.Count(static result => result.OpponentScore > result.PlayerScore);
        return (playerWins, opponentWins);
    }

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
        var (playerWins, opponentWins) = CountWins(results);
        if (playerWins != opponentWins) return playerWins > opponentWins ? parameters.PlayerId : parameters.OpponentId;

        var playerStones = results.Sum(static result => result.PlayerScore);
        var opponentStones = results.Sum(static result => result.OpponentScore);
        if (playerStones != opponentStones) return playerStones > opponentStones ? parameters.PlayerId : parameters.OpponentId;

        return lastRoundWinner;
    }
}
