using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Who has won: a round by its stones, and the game by more than half of its rounds. The flow tells when a round begins and ends.</summary>
internal sealed class Standings(BoardFlow board)
{
    private readonly int[] _roundScores = new int[2];

    /// <summary>So many stones win a round; 0 for any number.</summary>
    public int Target { get; set; }

    /// <summary>From 0. A round lasts until the next one is laid out.</summary>
    public int Round { get; private set; }

    /// <summary>Null before the first round has ended.</summary>
    public Player? PreviousRoundWinner { get; private set; }

    /// <summary>What the stones say of the round, where a tie has no winner. Null while play goes on.</summary>
    public (Player? Winner, VictoryType Type)? Verdict => BoardVerdict.Judge(board.State, Target) is { } verdict
        ? (Array.Find(board.Players, player => player.Side == verdict.Winner), verdict.Type)
        : null;

    /// <summary>He has won the game, though that is still being shown.</summary>
    public Player? Victor
    {
        get => field ?? (board.IsPlaying && !IsRoundCounted && Verdict is ({ } winner, _) && IsGameOverIfIncremented(winner) ? winner : null);
        private set;
    }

    /// <summary>Its end is being shown, and the next one is not laid out yet.</summary>
    private bool IsRoundCounted => _roundScores.Sum() > Round;

    public int GetRoundScore(Player player) => _roundScores[Array.IndexOf(board.Players, player)];

    /// <summary>Whether one more round decides the game for a player.</summary>
    public bool IsGameOverIfIncremented(Player player) => GetRoundScore(player) + 1 > board.Terms!.Rounds / 2;

    public void Begin()
    {
        Round = 0;
        PreviousRoundWinner = null;
        Array.Clear(_roundScores);
    }

    public void BeginNextRound() => Round++;

    /// <summary>Answers whether its winner has won the game by it.</summary>
    public bool CountRound(Player winner)
    {
        var isLast = IsGameOverIfIncremented(winner);
        _roundScores[Array.IndexOf(board.Players, winner)]++;
        PreviousRoundWinner = winner;
        if (isLast) Victor = winner;
        return isLast;
    }

    /// <summary>Nobody is the victor of a game that is over. Its rounds are still to be read.</summary>
    public void End() => Victor = null;
}
