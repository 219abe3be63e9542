using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Games;

/// <summary>
/// Launches games on either board, and then follows those on the older board, where they are called game modes. Matches on the newer board are followed with
/// move listeners.
/// </summary>
public sealed partial class GameModeManager() : BaseService(autoInitialize: false), IGameStarter
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial UIService UIService { get; }

    public bool IsInGame => CurrentGameMode != null || BoardGameService.IsMatchRunning;

    /// <summary>The level that is being played on either board. After a match on the newer board, the level stays until the next match. Null for other games.</summary>
    public int? CurrentLevel => LevelOnOlderBoard ?? LevelOnNewerBoard;

    private int? LevelOnOlderBoard => CurrentGameMode?.Parameters is { Type: GameType.Saga, Level: > 0 and var level } ? level : null;

    private int? LevelOnNewerBoard =>
        BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters.Metadata is PvEMatchMetadata { SagaLevel: > 0 and var level } ? level : null;

    private bool UsesNewerBoard => Features.GetFeatureState("boardRebuild");

    /// <summary>Starts a level by its number. Only the newer board can do that.</summary>
    public bool LaunchGameMode(int level, string playerId, CharacterProfile opponent)
    {
        if (UsesNewerBoard) return BoardGameService.StartMatch(level, playerId, opponent.PlayerId);
        // On the older board, this always fails. "levelParamRework" only determines how that is reported.
        if (!Features.GetFeatureState("levelParamRework"))
            throw new InvalidOperationException("LaunchGameMode(level, playerId, opponentId) requires boardRebuild or levelParamRework feature flag to be enabled");
        Log.Error($"[GameModeManager] Cannot start level {level}: \"levelParamRework\" requires \"boardRebuild\", which is off");
        return false;
    }

    /// <summary>Starts a game against a bot.</summary>
    public bool LaunchGameMode(GameParameters parameters, CharacterProfile opponent) => Launch(parameters, game => game.SetAIOpponent(opponent));

    /// <summary>Starts a game against an opponent on another machine.</summary>
    public bool LaunchGameMode(GameParameters parameters, PvpOpponentProfile opponent) => Launch(parameters, game => game.SetPvpOpponent(opponent));

    /// <summary>Starts a game on the current board.</summary>
    /// <param name="setOpponent">Sets the opponent on the older board. The newer board takes them from the parameters.</param>
    internal bool Launch(GameParameters parameters, Action<GameMode> setOpponent)
    {
        if (UsesNewerBoard) return BoardGameService.StartMatch(parameters);
        if (GameModeSet?.GameModes is not [var gameMode, ..])
        {
            Log.Error($"[GameModeManager] A {parameters.Type} game cannot start: \"boardRebuild\" is off, but the older board is not available");
            return false;
        }
        setOpponent(gameMode);
        GameModeSet.Launch(gameMode, parameters);
        UIService.GoToMenu(GameMenu.Board);
        return true;
    }

    protected override Task OnInitialize() => Features.Initialize();
}
