using Varnolo.Match.Engine;

namespace Varnolo.Ui.Results;

/// <summary>What the end of a match shows of it: the stones of its one round, or the rounds of a longer one.</summary>
public sealed record MatchScore(int Player, int Opponent, string OpponentName, string Story = "")
{
    private const string Nobody = "Opponent";

    public static MatchScore Of(MatchData? match)
    {
        var name = (match?.MatchParameters.Metadata as PvEMatchMetadata)?.OpponentName is { Length: > 0 } known ? known : Nobody;
        if (match == null || !match.TryGetLastScoringMove(out var move)) return new(0, 0, name);
        if (move.MovePlayed.MoveData is not EndMatchMoveData { EndRoundMoves: [.., var last] rounds }) return OfBrokenOff(match, name);
        var story = Tell(last, name, FindEmptySide(match));
        return rounds.Count == 1
            ? new(last.PlayerScore, last.OpponentScore, name, story)
            : new(rounds.Count(static round => round.PlayerScore > round.OpponentScore), rounds.Count(static round => round.OpponentScore > round.PlayerScore), name, story);
    }

    /// <summary>Whoever leaves sees how it stood; where rounds count, the story tells of the one that he left.</summary>
    private static MatchScore OfBrokenOff(MatchData match, string name)
    {
        var stones = match.TryGetLastBoardState(out var board) ? (Player: board.Slots[BoardStateData.PlayerStore].StoneCount, Opponent: board.Slots[BoardStateData.OpponentStore].StoneCount) : default;
        var lead = stones.Player - stones.Opponent;
        var story = lead == 0 ? "It was even" : lead > 0 ? $"You led by {lead}" : $"{name} led by {-lead}";
        if (match.MatchParameters.RoundParameters.Length == 1) return new(stones.Player, stones.Opponent, name, story);
        var (player, opponent) = Varnolo.Match.Engine.MatchScore.CountWins(Varnolo.Match.Engine.MatchScore.GetResults(match));
        return new(player, opponent, name, story);
    }

    /// <summary>What decided the last round, in one line.</summary>
    private static string Tell(EndRoundMoveData round, string name, string side)
    {
        var (most, least) = (Math.Max(round.PlayerScore, round.OpponentScore), Math.Min(round.PlayerScore, round.OpponentScore));
        return round.HasEmptySide ? $"{side} ran empty: {most} beats {least}"
            : most >= round.TargetScore ? $"{(round.PlayerScore > round.OpponentScore ? "You were" : $"{name} was")} first to {round.TargetScore}"
            : $"{most} beats {least}";
    }

    private static string FindEmptySide(MatchData match) =>
        !match.TryGetLastTurn(out var turn) || !turn.TurnContainsMove(MoveType.EmptyBoardSide, out var move) || move.MovePlayed.MoveData is not EmptyBoardSideMoveData { EmptySide: var side } ? "A side"
        : side == BoardSide.PlayerSide ? "Your side" : "Their side";
}
