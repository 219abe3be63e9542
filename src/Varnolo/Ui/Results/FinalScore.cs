using Varnolo.Art.Avatars;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>The score at the end of a match: the number of stones if it had one round, otherwise the number of rounds won.</summary>
internal sealed record FinalScore(int Player, int Opponent, CombinedText OpponentName, CombinedText? Story = null)
{
    /// <summary>Whether the opponent has left. If so, <see cref="Story"/> mentions it.</summary>
    public bool HasOpponentLeft { get; private init; }

    public static FinalScore Of(MatchData? match)
    {
        var opponentName = match?.MatchParameters.Metadata?.OpponentName;
        var name = match?.MatchParameters.IsDuel == true ? CombinedText.Untranslated(opponentName) : Cast.NameOf(opponentName);
        if (match == null || !match.TryGetEnd(out var move)) return new(0, 0, name);
        if (move.MovePlayed.MoveData is not EndMatchMoveData { EndRoundMoves: [.., var last] rounds }) return OfInterrupted(match, name);
        var story = DescribeRound(last, name, FindEmptySide(match));
        if (rounds.Count == 1) return new(last.PlayerScore, last.OpponentScore, name, story);
        var playerWins = rounds.Count(static round => round.PlayerScore > round.OpponentScore);
        var opponentWins = rounds.Count(static round => round.OpponentScore > round.PlayerScore);
        return new(playerWins, opponentWins, name, story);
    }

    /// <summary>Returns the score of a game on the older board.</summary>
    public static FinalScore Of(GameResults? game)
    {
        if (game == null) return new(0, 0, CombinedText.Untranslated(null));
        var name = FindOpponentName(game);
        var isWon = game.Winner.Profile?.IsLocalPlayer == true;
        var loser = game.Losers.FirstOrDefault();
        var player = isWon ? game.Winner : loser;
        var opponent = isWon ? loser : game.Winner;
        var rounds = game.Parameters.RoundBased.Enabled ? game.Parameters.RoundBased.Rounds : 1;
        var story = game.IsTimedOut || game.IsForfeited ? DescribeInterruption() : DescribeFinish(game, player.Score, opponent.Score, name);
        var hasOpponentLeft = isWon && game is { IsForfeited: true, IsTimedOut: false };
        return rounds > 1
            ? new(player.RoundsWon, opponent.RoundsWon, name, story) { HasOpponentLeft = hasOpponentLeft }
            : new(player.Score, opponent.Score, name, story) { HasOpponentLeft = hasOpponentLeft };

        CombinedText? DescribeInterruption()
        {
            if (game.IsTimedOut) return isWon ? Phrases.ScoreTheySilent(name) : Phrases.ScoreYouLate;
            if (isWon) return Phrases.ScoreTheyLeft(name);
            // The player has left. Describe the board that they have left, unless nothing had happened on it.
            if (player.Score == 0 && opponent.Score == 0) return null;
            if (rounds > 1) return Phrases.KeepPlayingRound(game.Round, rounds, player.Score, opponent.Score);
            return DescribeLead(player.Score - opponent.Score, name);
        }
    }

    /// <summary>Returns the same score with another explanation: the player has won because the opponent left.</summary>
    public FinalScore WonByLeavingOpponent() => this with { Story = Phrases.ScoreTheyLeft(OpponentName), HasOpponentLeft = true };

    /// <summary>Returns the same score with another explanation: the player has lost because they were away for too long.</summary>
    public FinalScore LostByAbsence() => this with { Story = Phrases.ScoreYouAway };

    private static CombinedText FindOpponentName(GameResults game)
    {
        // The names of bots in duels look like players' names and aren't translated.
        if (game.Parameters.OpponentName is { } duelName) return CombinedText.Untranslated(duelName);
        var opponent = game.GetOpponentProfile();
        return opponent is CharacterProfile character ? Cast.NameOf(character.ChallengerName) : CombinedText.Untranslated(opponent?.Username);
    }

    /// <summary>Describes how a game on the older board was decided.</summary>
    private static CombinedText DescribeFinish(GameResults game, int playerScore, int opponentScore, CombinedText name)
    {
        var lead = playerScore - opponentScore;
        var highScore = Math.Max(playerScore, opponentScore);
        if (game.Target > 0 && highScore >= game.Target) return DescribeTargetReached(lead > 0, name, game.Target);
        if (Math.Abs(lead) >= BoardVerdict.WinningLead) return DescribeLead(lead, name);
        return Phrases.ScoreSideEmpty(highScore, Math.Min(playerScore, opponentScore));
    }

    private static CombinedText DescribeLead(int lead, CombinedText name)
    {
        if (lead == 0) return Phrases.ScoreEven;
        return lead > 0 ? Phrases.ScoreYouLed(lead) : Phrases.ScoreTheyLed(name, -lead);
    }

    /// <summary>Returns the current score of an interrupted match. If it has several rounds, the story describes the current one.</summary>
    private static FinalScore OfInterrupted(MatchData match, CombinedText name)
    {
        var stones = CountStones(match);
        var rounds = match.MatchParameters.RoundParameters.Length;
        var abort = FindAbort(match);
        var isByOpponent = abort?.AbortingPlayerId == match.MatchParameters.OpponentId;
        var isTimedOut = abort?.AbortReason == DuelAction.TimedOutReason;
        var hasOpponentLeft = isByOpponent && !isTimedOut;
        var (player, opponent) = rounds == 1 ? stones : MatchScore.CountWins(MatchScore.GetResults(match));
        return new(player, opponent, name, DescribeEnd()) { HasOpponentLeft = hasOpponentLeft };

        CombinedText? DescribeEnd()
        {
            if (hasOpponentLeft) return Phrases.ScoreTheyLeft(name);
            if (isTimedOut) return isByOpponent ? Phrases.ScoreTheySilent(name) : Phrases.ScoreYouSilent;
            if (abort?.AbortReason == DuelAction.LeftReason) return Phrases.ScoreYouAway;
            if (stones is (0, 0)) return null;
            if (rounds > 1) return Phrases.KeepPlayingRound(match.PlayedRounds.Count, rounds, stones.Player, stones.Opponent);
            return DescribeLead(stones.Player - stones.Opponent, name);
        }
    }

    /// <summary>Returns the number of stones in both stores.</summary>
    private static (int Player, int Opponent) CountStones(MatchData match)
    {
        if (!match.TryGetLastBoardState(out var board)) return (0, 0);
        return (board.Slots[BoardStateData.PlayerStore].StoneCount, board.Slots[BoardStateData.OpponentStore].StoneCount);
    }

    /// <summary>Returns the move that interrupted the match, or null if there is none.</summary>
    private static AbortMatchMoveData? FindAbort(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn)) return null;
        return turn.Moves.Select(static move => move.MovePlayed.MoveData).OfType<AbortMatchMoveData>().FirstOrDefault();
    }

    /// <summary>Describes in one line how the last round was decided.</summary>
    private static CombinedText DescribeRound(EndRoundMoveData round, CombinedText name, string? emptySide)
    {
        var highScore = Math.Max(round.PlayerScore, round.OpponentScore);
        var lowScore = Math.Min(round.PlayerScore, round.OpponentScore);
        if (round.HasEmptySide)
            return emptySide switch
            {
                BoardSide.PlayerSide => Phrases.ScoreYourSideEmpty(highScore, lowScore),
                null => Phrases.ScoreSideEmpty(highScore, lowScore),
                _ => Phrases.ScoreTheirSideEmpty(highScore, lowScore),
            };
        if (highScore < round.TargetScore) return Phrases.ScoreMore(highScore, lowScore);
        return DescribeTargetReached(round.PlayerScore > round.OpponentScore, name, round.TargetScore);
    }

    private static CombinedText DescribeTargetReached(bool isPlayer, CombinedText name, int target) =>
        isPlayer ? Phrases.ScoreYouFirst(target) : Phrases.ScoreTheyFirst(name, target);

    /// <summary>Returns the side whose stones ran out in the last turn, or null if neither did.</summary>
    private static string? FindEmptySide(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !turn.TurnContainsMove(MoveType.EmptyBoardSide, out var move)) return null;
        return (move.MovePlayed.MoveData as EmptyBoardSideMoveData)?.EmptySide;
    }
}
