using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Determines the winner of a round by its stones, and of the game by the majority of rounds. The flow calls it when a
/// round begins or ends.
/// </summary>
internal sealed class Standings(BoardFlow flow)
{
    /// <summary>How many rounds each player has won.</summary>
    private readonly int[] _roundsWon = new int[2];

    /// <summary>The winner of the game, once their last round has been counted.</summary>
    private Player? _countedVictor;

    /// <summary>The number of stones that wins a round, or 0 for no target.</summary>
    public int Target { get; set; }

    /// <summary>Zero-based. A round lasts until the next one is laid out.</summary>
    public int Round { get; private set; }

    /// <summary>Null until the first round has ended.</summary>
    public Player? PreviousRoundWinner { get; private set; }

    /// <summary>The result of the round according to the stones. A tie has no winner. Null while the round continues.</summary>
    public (Player? Winner, VictoryType Type)? Verdict
    {
        get
        {
            if (BoardVerdict.Judge(flow.State, Target) is not { } verdict) return null;
            var winner = Array.Find(flow.Players, player => player.Side == verdict.Winner);
            return (winner, verdict.Type);
        }
    }

    /// <summary>The winner of the game. Available as soon as the stones decide it, even if the last moves are still being shown.</summary>
    public Player? Victor => _countedVictor ?? FindVictorByStones();

    /// <summary>Whether this round's winner has been counted. Its end is then being shown, and the next round isn't laid out yet.</summary>
    private bool IsRoundCounted => _roundsWon.Sum() > Round;

    public int GetRoundsWon(Player player) => _roundsWon[Array.IndexOf(flow.Players, player)];

    /// <summary>Whether a player wins the game if they win one more round.</summary>
    public bool WinsGameWithRound(Player player) => GetRoundsWon(player) + 1 > flow.Terms!.Rounds / 2;

    public void Begin()
    {
        Round = 0;
        PreviousRoundWinner = null;
        Array.Clear(_roundsWon);
    }

    public void BeginNextRound() => Round++;

    /// <summary>Counts a won round and returns whether it decides the game.</summary>
    public bool CountRound(Player winner)
    {
        var isGameOver = WinsGameWithRound(winner);
        _roundsWon[Array.IndexOf(flow.Players, winner)]++;
        PreviousRoundWinner = winner;
        if (isGameOver) _countedVictor = winner;
        return isGameOver;
    }

    /// <summary>Resets the victor when the game is over. The rounds won can still be read.</summary>
    public void End() => _countedVictor = null;

    /// <summary>Finds the player who wins the game with the current round, although the round hasn't been counted yet.</summary>
    private Player? FindVictorByStones()
    {
        if (!flow.IsPlaying || IsRoundCounted) return null;
        var winner = Verdict?.Winner;
        return winner != null && WinsGameWithRound(winner) ? winner : null;
    }
}
