using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Match.Session.Games;

/// <summary>Counts the player's games, won and lost, on either board.</summary>
public sealed class GameStatTracker : StageletServiceReceiver, GameModeManager.GameModeListener
{
    private GameModeManager _gameModeManager = null!;
    private GameEvent _gameEvent = null!;
    private CharacterManager _characterManager = null!;
    private ICrashReporter _crashReporter = null!;

    private PlayerProfile Player => _characterManager.Player;

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters) { }

    public void OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var own = results.GetPlayerGameResult(Player);
        Count(gameMode.Parameters.Type == GameType.Multiplayer ? Player.MultiplayerStats : Player.ChallengeStats, results.IsWinner(Player), results.IsForfeited, own.PowerupsUsed, own.Score);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _gameModeManager);
        dependencyResolver.Inject(out _gameEvent);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _crashReporter);
        _gameModeManager.AddGameModeListener(this);
        _gameEvent.OnLevelSettled += OnLevelSettled;
        Own(new Subscription(() => _gameModeManager.RemoveGameModeListener(this)), new Subscription(() => _gameEvent.OnLevelSettled -= OnLevelSettled));
    }

    private void OnLevelSettled(LevelOutcome outcome)
    {
        // A game on the older board has been counted as such.
        if (outcome.MatchId != _gameModeManager.LastGameResults?.Parameters.GameId) Count(Player.ChallengeStats, outcome.IsWon, isForfeited: false, powerupsUsed: 0, outcome.Points);
    }

    private void Count(InGameStats stats, bool isWon, bool isForfeited, int powerupsUsed, int score)
    {
        if (isWon) stats.Wins++;
        else
        {
            stats.Losses++;
            if (isForfeited) stats.Forfeits++;
        }
        stats.PowerupsUsed += powerupsUsed;
        stats.AverageScore = (score + stats.AverageScore * stats.PlayedGames) / (stats.PlayedGames + 1);
        stats.PlayedGames++;
        _crashReporter.RegisterStats(Player.ChallengeStats, Player.MultiplayerStats);
    }
}
