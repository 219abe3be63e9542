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
    /// <summary>Why a match has ended early.</summary>
    private enum Interruption
    {
        OpponentLeft,

        /// <summary>The opponent has let too many turns pass.</summary>
        OpponentSilent,

        /// <summary>The player has let too many turns pass.</summary>
        PlayerSilent,

        /// <summary>The referee has removed the player, whose game was no longer connected.</summary>
        PlayerAway,

        /// <summary>The player has left on purpose.</summary>
        PlayerLeft,
    }

    /// <summary>Whether the opponent has left. If so, <see cref="Story"/> mentions it.</summary>
    public bool HasOpponentLeft { get; private init; }

    public static FinalScore Of(MatchData? match)
    {
        var opponentName = match?.MatchParameters.Metadata?.OpponentName;
        var name = match?.MatchParameters.IsDuel == true ? CombinedText.Untranslated(opponentName) : Cast.NameOf(opponentName);
        if (match == null || !match.TryGetEnd(out var end)) return new(0, 0, name);
        // Only a match that was played to the end has a result for each round.
        if (end.MovePlayed.MoveData is EndMatchMoveData { EndRoundMoves: { Count: > 0 } rounds }) return OfFinished(match, rounds, name);
        return OfInterrupted(match, name);
    }

    /// <summary>Returns the score of a game on the older board.</summary>
    public static FinalScore Of(GameResults? game)
    {
        if (game == null) return new(0, 0, CombinedText.Untranslated(null));
        var name = FindOpponentName(game);
        var isWon = IsWon(game);
        var loser = game.Losers.FirstOrDefault();
        var player = isWon ? game.Winner : loser;
        var opponent = isWon ? loser : game.Winner;
        var story = DescribeEnd(game, player.Score, opponent.Score, name);
        var score = CountRounds(game) > 1
            ? new FinalScore(player.RoundsWon, opponent.RoundsWon, name, story)
            : new FinalScore(player.Score, opponent.Score, name, story);
        return score with { HasOpponentLeft = isWon && game is { IsForfeited: true, IsTimedOut: false } };
    }

    /// <summary>Returns the same score with another explanation: the player has won because the opponent left.</summary>
    public FinalScore WonByLeavingOpponent() => this with { Story = Phrases.ScoreTheyLeft(OpponentName), HasOpponentLeft = true };

    /// <summary>Returns the same score with another explanation: the player has lost because they were away for too long.</summary>
    public FinalScore LostByAbsence() => this with { Story = Phrases.ScoreYouAway };

    private static bool IsWon(GameResults game) => game.Winner.Profile?.IsLocalPlayer == true;

    private static int CountRounds(GameResults game) => game.Parameters.RoundBased.Enabled ? game.Parameters.RoundBased.Rounds : 1;

    private static CombinedText FindOpponentName(GameResults game)
    {
        // The names of bots in duels look like players' names and aren't translated.
        if (game.Parameters.OpponentName is { } duelName) return CombinedText.Untranslated(duelName);
        var opponent = game.GetOpponentProfile();
        return opponent is CharacterProfile character ? Cast.NameOf(character.ChallengerName) : CombinedText.Untranslated(opponent?.Username);
    }

    /// <summary>Describes why a game on the older board has ended.</summary>
    private static CombinedText DescribeEnd(GameResults game, int playerScore, int opponentScore, CombinedText name)
    {
        if (game.IsTimedOut) return IsWon(game) ? Phrases.ScoreTheySilent(name) : Phrases.ScoreYouLate;
        if (!game.IsForfeited) return DescribeFinish(game, playerScore, opponentScore, name);
        return IsWon(game) ? Phrases.ScoreTheyLeft(name) : DescribeLeaving(game.Round, CountRounds(game), playerScore, opponentScore);
    }

    /// <summary>Describes how a game on the older board was decided.</summary>
    private static CombinedText DescribeFinish(GameResults game, int playerScore, int opponentScore, CombinedText name)
    {
        var rounds = CountRounds(game);
        if (rounds > 1) return Phrases.KeepPlayingRound(game.Round, rounds, playerScore, opponentScore);
        var lead = playerScore - opponentScore;
        var highScore = Math.Max(playerScore, opponentScore);
        if (game.Target > 0 && highScore >= game.Target) return DescribeTargetReached(lead > 0, name, game.Target);
        if (Math.Abs(lead) >= BoardVerdict.WinningLead) return lead > 0 ? Phrases.ScoreYouLed(lead) : Phrases.ScoreTheyLed(name, -lead);
        return Phrases.ScoreSideEmpty(highScore, Math.Min(playerScore, opponentScore));
    }

    /// <summary>Describes how the player has left a match. If it has several rounds, the score doesn't show the stones, so this does.</summary>
    private static CombinedText DescribeLeaving(int round, int rounds, int playerScore, int opponentScore) =>
        rounds > 1 ? Phrases.KeepPlayingRound(round, rounds, playerScore, opponentScore) : Phrases.ScoreYouLeft;

    /// <summary>Returns the score of a match that was played to the end.</summary>
    private static FinalScore OfFinished(MatchData match, IReadOnlyList<EndRoundMoveData> rounds, CombinedText name)
    {
        var last = rounds[^1];
        if (rounds.Count == 1) return new(last.PlayerScore, last.OpponentScore, name, DescribeRound(last, name, FindEmptySide(match)));
        var story = Phrases.KeepPlayingRound(rounds.Count, match.MatchParameters.RoundParameters.Length, last.PlayerScore, last.OpponentScore);
        var playerWins = rounds.Count(static round => round.PlayerScore > round.OpponentScore);
        var opponentWins = rounds.Count(static round => round.OpponentScore > round.PlayerScore);
        return new(playerWins, opponentWins, name, story);
    }

    /// <summary>Returns the current score of an interrupted match.</summary>
    private static FinalScore OfInterrupted(MatchData match, CombinedText name)
    {
        var stones = CountStones(match);
        var rounds = match.MatchParameters.RoundParameters.Length;
        var (player, opponent) = rounds == 1 ? stones : MatchScore.CountWins(MatchScore.GetResults(match));
        var interruption = FindInterruption(match);
        var story = interruption switch
        {
            Interruption.OpponentLeft => Phrases.ScoreTheyLeft(name),
            Interruption.OpponentSilent => Phrases.ScoreTheySilent(name),
            Interruption.PlayerSilent => Phrases.ScoreYouSilent,
            Interruption.PlayerAway => Phrases.ScoreYouAway,
            _ => DescribeLeaving(match.PlayedRounds.Count, rounds, stones.Player, stones.Opponent),
        };
        return new(player, opponent, name, story) { HasOpponentLeft = interruption == Interruption.OpponentLeft };
    }

    private static Interruption FindInterruption(MatchData match)
    {
        var abort = FindAbort(match);
        var isByOpponent = abort?.AbortingPlayerId == match.MatchParameters.OpponentId;
        return abort?.AbortReason switch
        {
            DuelAction.LetTurnsPassReason => isByOpponent ? Interruption.OpponentSilent : Interruption.PlayerSilent,
            // The referee gives this reason. When players leave on purpose, their own game gives another.
            DuelAction.LeftReason => isByOpponent ? Interruption.OpponentLeft : Interruption.PlayerAway,
            _ => isByOpponent ? Interruption.OpponentLeft : Interruption.PlayerLeft,
        };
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

    /// <summary>Describes in one line how the only round was decided.</summary>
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
