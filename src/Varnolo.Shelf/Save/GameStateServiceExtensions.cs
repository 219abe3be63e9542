namespace Varnolo.Save;

/// <summary>Reads the save of older versions of the game, "gamestate.json".</summary>
internal static class GameStateServiceExtensions
{
    extension(GameStateService saves)
    {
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
