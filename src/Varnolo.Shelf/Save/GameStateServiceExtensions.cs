using Varnolo.Core.Services;

namespace Varnolo.Save;

internal static class GameStateServiceExtensions
{
    /// <summary>Saves immediately.</summary>
    public static Task<Result<ISaveResult>> Save(this IGameStateService saves) => saves.SaveImmediate();

    extension(GameStateService saves)
    {
        /// <summary>Returns the contents of "gamestate.json", the save of older versions of the game, or null if there is none.</summary>
        public string? GetSaveGameGameStateData() => saves.GameState.Values.GetOlderGameState();

        /// <summary>Loads records from "gamestate.json", if it exists.</summary>
        public void ConvertSaveData(IReadOnlyList<string> fieldNames)
        {
            if (saves.GetSaveGameGameStateData() is not { } olderSave) return;
            foreach (var name in fieldNames)
                if (saves.GameState.GetValueOrDefault(name) is ISaveConverter provider) provider.ConvertFromSaveGameGameState(olderSave);
        }
    }
}
