/*
 * Turns the final state of a match into two scores seen from the player's side, the opponent's
 * name and an optional line on how it ended. Each board has its own entry point. For `MatchData`,
 * a match with round results is told by `Tell` and one without them by `OfBrokenOff`, while
 * `GameResults` is handled in a single chain of conditions. Both paths share `TellLead` and
 * `TellFirst`. Instances aren't changed afterwards: `AfterOpponentLeft` and `AfterSilence` return
 * copies that keep the numbers and replace the story.
 */
using Varnolo.Art.Avatars;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results;

/// <summary>The score at the end of a match: the stones of its only round, or the rounds won in a longer match.</summary>
internal sealed record MatchScore(int Player, int Opponent, CombinedText OpponentName, CombinedText? Story = null)
{
    /// <summary>Whether the opponent has left, which <see cref="Story"/> then says.</summary>
    public bool HasOpponentLeft { get; private init; }

    public static MatchScore Of(MatchData? match)
    {
        // The name is worked out before the null check, because even an empty 0:0 score carries
        // one.
        var called = match?.MatchParameters.Metadata?.OpponentName;
        var name = match?.MatchParameters.IsDuel == true ? CombinedText.Untranslated(called) : Cast.NameOf(called);
        if (match == null || !match.TryGetLastScoringMove(out var move)) return new(0, 0, name);
        // The pattern needs at least one round result. An end move with an empty or missing list
        // is therefore treated like an interrupted match.
        if (move.MovePlayed.MoveData is not EndMatchMoveData { EndRoundMoves: [.., var last] rounds }) return OfBrokenOff(match, name);
        var story = Tell(last, name, FindEmptySide(match));
        // A drawn round counts for neither side: 30:18, 24:24 and 20:28 give 1:1. The story still
        // tells only how the last round went.
        return rounds.Count == 1
            ? new(last.PlayerScore, last.OpponentScore, name, story)
            : new(
                rounds.Count(static round => round.PlayerScore > round.OpponentScore),
                rounds.Count(static round => round.OpponentScore > round.PlayerScore),
                name,
                story);
    }

    /// <summary>The same for a game on the older board.</summary>
    public static MatchScore Of(GameResults? game)
    {
        var opponent = game?.GetOpponentProfile();
        // Bots that play duels have names of their own.
        var name = game?.Parameters.OpponentName is { } called ? CombinedText.Untranslated(called)
            : opponent is CharacterProfile character ? Cast.NameOf(character.ChallengerName) : CombinedText.Untranslated(opponent?.Username);
        if (game == null) return new(0, 0, name);
        // A winner without a profile counts as the opponent, so the player's numbers then come
        // from the first loser.
        var isWon = game.Winner.Profile?.IsLocalPlayer == true;
        var (own, theirs) = isWon ? (game.Winner, game.Losers.FirstOrDefault()) : (game.Losers.FirstOrDefault(), game.Winner);
        var most = Math.Max(own.Score, theirs.Score);
        var least = Math.Min(own.Score, theirs.Score);
        // Round-based play with a single round counts as one round, so it shows stones instead of
        // rounds won.
        var rounds = game.Parameters.RoundBased is { Enabled: true, Rounds: > 1 and var several } ? several : 1;
        // The order matters. A timeout comes before a forfeit, and a reached target before a
        // winning lead. A player who forfeits a single round at 12:9 reads that they led by 3, but
        // at 0:0 there is no story.
        var story = game.IsTimedOut ? isWon ? Phrases.ScoreTheySilent(name) : Phrases.ScoreYouLate
            : game.IsForfeited ? isWon ? Phrases.ScoreTheyLeft(name)
                : most == 0 ? null
                : rounds > 1 ? Phrases.KeepPlayingRound(game.Round, rounds, own.Score, theirs.Score)
                : TellLead(own.Score - theirs.Score, name)
            : game.Target > 0 && most >= game.Target ? TellFirst(own.Score > theirs.Score, name, game.Target)
            : most - least >= BoardVerdict.WinningLead ? TellLead(own.Score - theirs.Score, name)
            : Phrases.ScoreSideEmpty(most, least);
        var hasLeft = game is { IsForfeited: true, IsTimedOut: false } && isWon;
        return rounds > 1
            ? new(own.RoundsWon, theirs.RoundsWon, name, story) { HasOpponentLeft = hasLeft }
            : new(own.Score, theirs.Score, name, story) { HasOpponentLeft = hasLeft };
    }

    /// <summary>For a victory that the board doesn't know about.</summary>
    public MatchScore AfterOpponentLeft() => this with { Story = Phrases.ScoreTheyLeft(OpponentName), HasOpponentLeft = true };

    /// <summary>For a board that shows a victory which came too late.</summary>
    public MatchScore AfterSilence() => this with { Story = Phrases.ScoreYouAway };

    /// <summary>
    /// The lead is the player's score minus the opponent's. At 9:12 it is -3, and the sign is
    /// turned so that the phrase gets 3.
    /// </summary>
    private static CombinedText TellLead(int lead, CombinedText name) =>
        lead == 0 ? Phrases.ScoreEven : lead > 0 ? Phrases.ScoreYouLed(lead) : Phrases.ScoreTheyLed(name, -lead);

    /// <summary>An interrupted match shows the current score. With several rounds, the story is about the interrupted one.</summary>
    private static MatchScore OfBrokenOff(MatchData match, CombinedText name)
    {
        // Without a board state both counts are 0, which also leaves the story empty below unless
        // an abort explains the end.
        var stones = match.TryGetLastBoardState(out var board)
            ? (Player: board.Slots[BoardStateData.PlayerStore].StoneCount, Opponent: board.Slots[BoardStateData.OpponentStore].StoneCount)
            : default;
        var rounds = match.MatchParameters.RoundParameters.Length;
        var end = match.TryGetLastTurn(out var turn)
            ? turn.Moves.Select(static move => move.MovePlayed.MoveData).OfType<AbortMatchMoveData>().FirstOrDefault()
            : null;
        var isOpponent = end?.AbortingPlayerId == match.MatchParameters.OpponentId;
        // Any reason but running out of time counts as leaving when the opponent aborted. The
        // referee's reason below is thus only reached when the abort isn't the opponent's.
        var hasLeft = isOpponent && end?.AbortReason != DuelAction.OutOfTime;
        var story = hasLeft ? Phrases.ScoreTheyLeft(name)
            : end?.AbortReason == DuelAction.OutOfTime ? isOpponent ? Phrases.ScoreTheySilent(name) : Phrases.ScoreYouSilent
            : end?.AbortReason == DuelAction.ByReferee ? Phrases.ScoreYouAway
            : stones is (0, 0) ? null
            : rounds > 1 ? Phrases.KeepPlayingRound(match.PlayedRounds.Count, rounds, stones.Player, stones.Opponent)
            : TellLead(stones.Player - stones.Opponent, name);
        if (rounds == 1) return new(stones.Player, stones.Opponent, name, story) { HasOpponentLeft = hasLeft };
        // The full name is needed because this record hides the engine's class of the same name.
        var (player, opponent) = Varnolo.Match.Engine.MatchScore.CountWins(Varnolo.Match.Engine.MatchScore.GetResults(match));
        return new(player, opponent, name, story) { HasOpponentLeft = hasLeft };
    }

    /// <summary>Describes in one line what decided the last round.</summary>
    private static CombinedText Tell(EndRoundMoveData round, CombinedText name, string? side)
    {
        var most = Math.Max(round.PlayerScore, round.OpponentScore);
        var least = Math.Min(round.PlayerScore, round.OpponentScore);
        // An empty side is checked first, so it is told even if the target was reached too. A null
        // side gets the phrase that doesn't say whose it was.
        return round.HasEmptySide ? side switch
            {
                BoardSide.PlayerSide => Phrases.ScoreYourSideEmpty(most, least),
                null => Phrases.ScoreSideEmpty(most, least),
                _ => Phrases.ScoreTheirSideEmpty(most, least),
            }
            : most < round.TargetScore ? Phrases.ScoreMore(most, least)
            : TellFirst(round.PlayerScore > round.OpponentScore, name, round.TargetScore);
    }

    private static CombinedText TellFirst(bool isPlayer, CombinedText name, int target) =>
        isPlayer ? Phrases.ScoreYouFirst(target) : Phrases.ScoreTheyFirst(name, target);

    /// <summary>
    /// Looks only at the last turn, so the answer fits only the last round.
    /// </summary>
    private static string? FindEmptySide(MatchData match) =>
        !match.TryGetLastTurn(out var turn)
                || !turn.TurnContainsMove(MoveType.EmptyBoardSide, out var move)
                || move.MovePlayed.MoveData is not EmptyBoardSideMoveData { EmptySide: var side }
            ? null
            : side;
}
