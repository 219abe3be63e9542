/*
 * Fills the service registry in two stages. RegisterGlobal adds the configuration tables and the
 * services that exist independently of a board, and RegisterBoard adds those that belong to one
 * board. RegisterBoard must run later, because it looks up the IBoardGameService from the first
 * stage and connects the new board's services to it.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Online;

namespace Varnolo.Match.Session;

/// <summary>Registers the services for levels and matches.</summary>
internal static class SessionServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        // The tables are shared instances registered under their interfaces, which is how classes
        // such as SagaWorld request them.
        services.RegisterService<ILevelsConfigProvider>(LevelsConfig.Instance);
        services.RegisterService<IMatchConfigProvider>(Levels.MatchConfig.Instance);
        services.RegisterService<IMatchModifierConfigProvider>(MatchModifierConfig.Instance);
        services.RegisterService<IBoardLayoutConfigProvider>(BoardLayoutConfig.Instance);
        services.RegisterService<ICharacterConfigProvider>(CharacterConfig.Instance);
        services.RegisterService<ILoadoutConfigProvider>(LoadoutConfig.Instance);
        services.RegisterService<IBotProfileConfigProvider>(BotProfileConfig.Instance);
        services.RegisterService<IAiDifficultyConfigProvider>(AIDifficultyConfig.Instance);
        services.RegisterService<ILegacySkillDifficultyFilterConfigProvider>(LegacySkillDifficultyFilterConfig.Instance);
        services.RegisterService<ILevelParametersConfigProvider>(LevelParametersConfig.Instance);
        services.RegisterService<IResponsiveWinDifficultyConfigProvider>(ResponsiveWinDifficultyConfig.Instance);
        services.RegisterService<IResponsiveLoseDifficultyConfigProvider>(ResponsiveLoseDifficultyConfig.Instance);
        services.RegisterService<IBoardRulesUnlockConfigDataProvider>(BoardRulesUnlockConfigDataProvider.Instance);
        services.RegisterService<IBoardRulesSlidesConfigDataProvider>(BoardRulesSlidesConfigDataProvider.Instance);
        services.RegisterService<ILevelGoalDialogueConfigDataProvider>(LevelGoalDialogueConfigDataProvider.Instance);
        services.RegisterService<ITutorialConfigProvider>(TutorialConfigProvider.Instance);
        // Without a type argument, the service is registered under its own class. SagaWorld
        // injects it by that type, so registering it under an interface instead would break that
        // lookup.
        services.RegisterService(new DifficultyCalculatorService());
        services.RegisterService<ILevelParametersProvider>(new LevelParametersProvider());
        services.RegisterService(new GameParameterOperations());
        services.RegisterService(new MatchParameterOperations());

        // Each of these two objects is registered under both its class and an interface, so it is
        // created once and kept in a variable. With a second GameModeManager, Saga could ask one
        // object whether a match is running while another one runs it.
        var games = new GameModeManager();
        var gameEvent = new GameEvent();
        services.RegisterService(games);
        services.RegisterService<IGameStarter>(games);
        services.RegisterService(gameEvent);
        // SagaService uses this interface to show the opponent when the player selects a level.
        services.RegisterService<IChallenges>(gameEvent);
        services.RegisterService(new LevelStarter());
        services.RegisterService(new LevelSettlement());
        services.RegisterService(new MenuTransitions());
        services.RegisterService(new MapPopups());

        services.RegisterService(new OnlineStakes());

        // Neither of these two initializes itself on creation. Initializing SagaService also
        // initializes SagaWorld, and MainSaga is not set until then.
        services.RegisterService(new SagaWorld());
        services.RegisterService<ISagaService>(new SagaService());
        services.RegisterService<IStarScoringConfigProvider>(StarScoringConfigProvider.Instance);
        services.RegisterService<IBotProfileDataProvider>(new BotProfileDataProvider());
        services.RegisterService(new BoardLessons());
        // RegisterBoard fetches this service for each new board, so it must be registered by then.
        services.RegisterService<IBoardGameService>(new BoardGameService());
    }

    /// <summary>Registers the services of a new board, which replace those of the previous one.</summary>
    public static void RegisterBoard(IServiceRegistry services)
    {
        // The same instance goes to the registry and to the board game service below. Otherwise,
        // listeners outside the scene would subscribe to an object that the board's stones never
        // report to.
        var landings = new StoneLandingService();
        services.RegisterService<IStoneLandingService>(landings);
        services.RegisterService<IMatchController>(new MatchController(autoInitialize: true));

        // Code outside the board's scene accesses the match through IBoardGameService. The board's other services have already been registered.
        var boardGame = services.GetService<IBoardGameService>()!;
        // The core and AI services are required, so they must be in the registry before this
        // method runs.
        boardGame.RegisterCoreService(services.GetService<IVarnoloCoreService>()!);
        boardGame.RegisterStoneLandingService(landings);
        boardGame.RegisterAIService(services.GetService<IAIService>()!);
        // Unlike the services above, this one is optional: if none is registered, null is passed
        // on.
        boardGame.RegisterPvPMatchService(services.GetService<IPvPMatchService>());
    }
}
