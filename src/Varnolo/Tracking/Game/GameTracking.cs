using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Cosmetics;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

/// <summary>A game that is starting.</summary>
/// <param name="PerkEquipped">The perk that the local player brings. Empty if there is none.</param>
/// <param name="Target">The number of stones needed to win.</param>
public sealed record GameBeginning(
    GameType Type, string? GameId, bool IsFirstMove, string? OpponentId, string PerkEquipped, int Target, bool IsRoundBased);

/// <summary>How a game of the older modes ended.</summary>
/// <param name="Stars">From 0 to 5.</param>
public sealed record GameEnding(
    GameType Type, string? GameId, bool IsWon, bool IsForfeited, int Level, int PlayerScore, int OpponentScore, int Stars, int CoinsEarned);

/// <summary>Reports the start of games in all modes, and the end of games in the older modes. Game types without a report are ignored.</summary>
public sealed partial class GameTracking() : BaseService(autoInitialize: true), GameModeManager.GameModeListener
{
    private readonly GameModeEventContext _context = new();

    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IGameActivityTrackerService Activity { get; }
    [Injected] private partial IPlayerFacts Player { get; }
    [Injected] private partial ApplicationLoadedTracking ApplicationLoaded { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ICosmeticsService<BoardCosmeticCollectible> Boards { get; }
    [Injected] private partial ICosmeticsService<StoneCosmeticCollectible> Stones { get; }

    public void OnGameModeStart(GameBeginning game)
    {
        ApplicationLoaded.OnGameModeStart();
        Activity.Reset();
        Activity.IsFirstMove = game.IsFirstMove;
        Activity.OpponentId = game.OpponentId;
        Activity.PerkEquipped = game.PerkEquipped;
        Activity.Target = game.Target;
        TrackingManager.StartLevelTracking(game.GameId, game.Type.ToString(), game.IsRoundBased);
        Tracking.Track(() => new GameStartEvent(DescribeStart(game)));
    }

    public void OnGameModeEnd(GameEnding game)
    {
        Tracking.Track(() => game.IsForfeited
            ? new GameQuitEvent(_context.CreateGameQuitEvent(game, Activity, Player))
            : new GameFinishedEvent(_context.CreateGameFinishedEvent(game, Activity, Player)));
        if (!game.IsForfeited) ReportLesson(game.Level);
        if (game.Type == GameType.Saga) ReportProgress();
    }

    void GameModeManager.GameModeListener.OnGameModeStart(GameMode gameMode, GameParameters parameters)
    {
        var match = parameters.MatchConfig;
        OnGameModeStart(new GameBeginning(
            parameters.Type,
            parameters.GameId,
            IsFirstMove: match.StartingPlayerId == Player.PlayerId,
            OpponentId: match.Player2Id == Player.PlayerId ? match.Player1Id : match.Player2Id,
            PerkEquipped: Player.PerkEquipped ?? "",
            Target: match.BallCountGoal,
            IsRoundBased: parameters.RoundBased.Enabled));
    }

    void GameModeManager.GameModeListener.OnGameModeEnd(GameMode gameMode, GameResults results)
    {
        var isWon = results.Winner.Profile?.IsLocalPlayer == true;
        var loser = results.Losers.FirstOrDefault();
        var (player, opponent) = isWon ? (results.Winner, loser) : (loser, results.Winner);
        OnGameModeEnd(new GameEnding(
            results.Parameters.Type,
            results.Parameters.GameId,
            isWon,
            results.IsForfeited,
            results.Parameters.Level,
            PlayerScore: player.Score,
            OpponentScore: opponent.Score,
            Stars: isWon ? (int)player.Rank : 0,
            results.CoinsEarned));
    }

    protected override Task OnInitialize()
    {
        GameModeManager.AddGameModeListener(this);
        return Task.CompletedTask;
    }

    /// <summary>Called for every boost that the player uses.</summary>
    internal void ReportBoost()
    {
        if (Player.TrackingData is not { } trackingData) return;
        trackingData.ReportFirstBoost(TrackingManager);
        if (Player.DaysSinceFirstJoining == 0) trackingData.ReportFirstBoostOfFirstDay(TrackingManager);
    }

    /// <summary>Reports a completed level as a tutorial step, if it is one of the tutorial levels.</summary>
    internal void ReportLesson(int level)
    {
        // A level that the configuration lists several times is reported as often.
        foreach (var tutorialLevel in TrackingManager.Thresholds.TutorialEngagedLevelsCompleted)
            if (tutorialLevel == level) Tracking.Track(() => new TutorialEngagedEvent($"level{level}", $"level{level}_complete"));
    }

    /// <summary>Reports the player's progress in the saga.</summary>
    internal void ReportProgress()
    {
        var mainSaga = (Name: SaveGameManager.CHALLENGER_PROGRESS_ID, Level: Player.NextLevel);
        CrashReporter.RegisterProgress(mainSaga, sagas: [mainSaga]);
        if (UserProperties.SagaLevelReached(Player.NextLevel) is { } reached) TrackingManager.SetUserProperty("eng_saga_level_reached", reached);
    }

    /// <summary>Returns the data to report at the start of a game. Includes the player's cosmetics if the collection is switched on.</summary>
    private GameStartEventData DescribeStart(GameBeginning game)
    {
        if (!Features.GetFeatureState("collectionViewEnable")) return _context.CreateGameStartEvent(game.Type, game.GameId, Activity, Player);
        return _context.CreateGameStartEvent(
            game.Type, game.GameId, Activity, Player,
            boardCollectibles: Boards.BuildCurrentCosmeticsEventData(),
            stoneCollectibles: Stones.BuildCurrentCosmeticsEventData(),
            boardEquipped: Boards.DataForEquippedCosmetic(),
            stoneEquipped: Stones.DataForEquippedCosmetic());
    }
}
