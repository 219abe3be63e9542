namespace Varnolo.Match.Session.Games;

/// <summary>
/// Looks up game modes by type. The game doesn't need this, because it only has one on the older board and none on the newer one. Also adds and removes
/// listeners in ways that the game doesn't use.
/// </summary>
public static class GameModeExtensions
{
    extension(GameModeSet modes)
    {
        public T? GetGameMode<T>() where T : GameMode => modes.GameModes.OfType<T>().FirstOrDefault();

        /// <summary>Starts a game in the mode of this type. Returns false if there is none.</summary>
        public bool LaunchGameMode<T>(GameParameters parameters) where T : GameMode
        {
            if (modes.GetGameMode<T>() is not { } gameMode) return false;
            modes.Launch(gameMode, parameters);
            return true;
        }
    }

    extension(GameModeManager games)
    {
        public T? GetGameMode<T>() where T : GameMode => games.GameModeSet?.GetGameMode<T>();

        public IReadOnlyList<GameMode> GetGameModes() => games.GameModeSet?.GameModes ?? [];

        public void AddGameModeListener(GameModeManager.GameModeListener listener, GameType type) =>
            games.AddGameModeListener(listener, GameConditions.IsType(type));

        public void AddGameParametersPreparationListener(GameModeManager.GameParametersPreparationListener listener) => games.ParametersListeners.Add(listener);

        public void RemoveGameParametersPreparationListener(GameModeManager.GameParametersPreparationListener listener) =>
            games.ParametersListeners.Remove(listener);

        public void RemoveGameResultPreparationListener(GameModeManager.GameResultPreparationListener listener) => games.ResultListeners.Remove(listener);

        /// <summary>Starts a game against the opponent of the last one.</summary>
        /// <typeparam name="T">The kind of game mode. This makes no difference, because there is only one.</typeparam>
        public bool LaunchGameMode<T>(GameParameters parameters) where T : GameMode => games.Launch(parameters, setOpponent: static _ => { });
    }
}
