using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>Members for saving, and for reading the save of older versions of the game, "gamestate.json".</summary>
internal static class GameStateServiceExtensions
{
    /// <summary>Another name for <see cref="IGameStateService.SaveImmediate"/>.</summary>
    public static Task<Result<ISaveResult>> Save(this IGameStateService saves) => saves.SaveImmediate();

    extension(GameStateService saves)
    {
        public IReadOnlyDictionary<string, ISaveDataProvider> GameState => saves.ProvidersByName;

        /// <summary>Returns the contents of the older save, or null if there is none.</summary>
        public string? GetSaveGameGameStateData() => saves.ProvidersByName.Values.GetOlderGameState();

        /// <summary>Loads these records from the older save, if it exists.</summary>
        public void ConvertSaveData(IReadOnlyList<string> fieldNames)
        {
            if (saves.GetSaveGameGameStateData() is not { } olderSave) return;
            foreach (var name in fieldNames)
                if (saves.ProvidersByName.GetValueOrDefault(name) is ISaveConverter provider) provider.ConvertFromSaveGameGameState(olderSave);
        }
    }
}
