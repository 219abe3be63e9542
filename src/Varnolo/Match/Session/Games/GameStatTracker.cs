/*
 * Keeps the player's statistics up to date. Count is reached in two ways: GameModeManager reports
 * the end of a game on the older board, and GameEvent reports a settled level, which goes on only
 * if FindMatch finds its match on the newer board. Levels go into ChallengeStats from either
 * board, while multiplayer games on the older board have their own statistics.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Match.Session.Games;

/// <summary>Counts the games that the player has won and lost, on either board.</summary>
public sealed partial class GameStatTracker : StageletServiceReceiver, GameModeManager.GameModeListener
{
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    private PlayerProfile Player => CharacterManager.Player;

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters) { }

    /// <summary>Counts a game on the older board.</summary>
    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var ownResult = results.GetPlayerGameResult(Player);
        var stats = gameMode.Parameters.Type == GameType.Multiplayer ? Player.MultiplayerStats : Player.ChallengeStats;
        Count(
            stats,
            isWon: results.IsWinner(Player),
            results.IsForfeited,
            ownResult.PowerupsUsed,
            ownResult.Score);
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        GameModeManager.AddGameModeListener(this);
        GameEvent.OnLevelSettled += OnLevelSettled;
        // Undoes both registrations, or else the manager and the event would keep calling this
        // component after its end.
        Own(new Subscription(() => GameModeManager.RemoveGameModeListener(this)), new Subscription(() => GameEvent.OnLevelSettled -= OnLevelSettled));
    }

    /// <summary>Counts a level on the newer board. Its other games aren't counted.</summary>
    private void OnLevelSettled(LevelOutcome outcome)
    {
        // Levels on the older board stop here because OnGameModeEnd counts them, and they would
        // otherwise count twice.
        if (FindMatch(outcome) is not { } match) return;
        var playerId = match.MatchParameters.PlayerId;
        MoveData?[] moves =
        [
            .. from round in match.PlayedRounds
            from turn in round.Turns
            from move in turn.Moves
            select move.MovePlayed.MoveData,
        ];
        // Without an AbortingPlayerId, the abort belongs to the player of the move. OfType also
        // skips moves whose data is null. A negative stone count becomes 0 so that it can't lower
        // the average.
        Count(
            Player.ChallengeStats,
            outcome.IsWon,
            isForfeited: moves.OfType<AbortMatchMoveData>().Any(abort => playerId == (abort.AbortingPlayerId ?? abort.PlayerId)),
            powerupsUsed: moves.OfType<BoostMoveData>().Count(boost => boost.PlayerId == playerId),
            score: Math.Max(0, MatchOperations.TryGetStoreStoneCount(playerId, match)));
    }

    /// <summary>Returns the match in which a level was played, or null if that was on the older board.</summary>
    private MatchData? FindMatch(LevelOutcome outcome)
    {
        var match = BoardGameService.VarnoloCoreService?.LastGameMatchData;
        return match?.MatchParameters.MatchId == outcome.MatchId ? match : null;
    }

    private void Count(InGameStats stats, bool isWon, bool isForfeited, int powerupsUsed, int score)
    {
        if (isWon) stats.Wins++;
        else
        {
            // The older board's IsForfeited doesn't tell who gave up, so it only counts in a lost
            // game.
            stats.Losses++;
            if (isForfeited) stats.Forfeits++;
        }
        stats.PowerupsUsed += powerupsUsed;
        // PlayedGames must still exclude this game here. With an average of 10 after 4 games, a
        // score of 20 gives (20 + 10 * 4) / 5 = 12.
        stats.AverageScore = (score + stats.AverageScore * stats.PlayedGames) / (stats.PlayedGames + 1);
        stats.PlayedGames++;
        CrashReporter.RegisterStats(Player.ChallengeStats, Player.MultiplayerStats);
    }
}
