using Newtonsoft.Json;

namespace Varnolo.Tracking;

/// <summary>Adds the game's state to crash reports. Each method records one aspect of the state.</summary>
public static class Crashlytics
{
    private const int MaxValueLength = 1024;

    extension(ICrashReporter reporter)
    {
        /// <summary>Records the next level of each saga. The main saga comes first, and is repeated among the others.</summary>
        public void RegisterProgress((string Name, int Level) mainSaga, IEnumerable<(string Name, int Level)> sagas)
        {
            // Existing crash reports separate the sagas with "/n", not with a line break.
            var levels = string.Concat(sagas.Select(static saga => $"{saga.Name} {saga.Level} /n"));
            reporter.SetMetadata("Progress", $"({mainSaga.Name} {mainSaga.Level}/n{levels})");
        }

        /// <summary>Records how many stones each player has in their slots and in their store.</summary>
        public void RegisterBoard(IEnumerable<(IEnumerable<int> Slots, int Store)> players)
        {
            var lines = players.Select(static (player, i) =>
            {
                var slots = string.Concat(player.Slots.Select(static stones => $"{stones} "));
                return $"Player {i} Stones -{slots}player {i} Store - {player.Store}\n";
            });
            reporter.SetMetadata("Board", $"({string.Concat(lines)})");
        }

        public void RegisterInventory(IEnumerable<string?> wares)
        {
            var names = wares.ToArray();
            if (names.Contains(null))
                Log.Warning("Inventory.wares contains null objects (this indicates an error with deserialization of savegame and references)");
            var inventory = $"({string.Concat(names.Where(static name => name != null).Select(static name => $"{name}\n"))})";
            Log.Info($"RegisterInventory {inventory}");
            reporter.SetMetadata("Inventory", inventory);
        }

        public void RegisterMultiWareInventory(IEnumerable<(string Ware, int Amount)> wares)
        {
            var lines = wares.Select(static ware => $"{ware.Ware} X{ware.Amount}\n");
            reporter.SetMetadata("Multiware Inventory", $"({string.Concat(lines)})");
        }

        /// <param name="stone">The first stone of the loadout, if there is one.</param>
        public void RegisterLoadout(string? stone, IEnumerable<(string Boost, int Amount)> boosts)
        {
            var lines = boosts.Select(static boost => $"{boost.Boost} {boost.Amount}\n");
            reporter.SetMetadata("Loadout", $"({stone ?? "Pebble"}{string.Concat(lines)})");
        }

        /// <summary>Records the player's statistics for saga games and for online games.</summary>
        public void RegisterStats(object? challengeStats, object? multiplayerStats)
        {
            var challenges = JsonConvert.SerializeObject(challengeStats);
            var multiplayer = JsonConvert.SerializeObject(multiplayerStats);
            reporter.SetMetadata("Stats", $"Challenge Stats{challenges}\nMultiplayer Stats{multiplayer}\n");
        }

        public void RegisterTutorial(
            int learnedGameRules, int completedOnboards, int onboardVersion, IEnumerable<string> tutoredPowerups, bool shardsUnlocked)
        {
            var powerups = string.Concat(tutoredPowerups.Select(static name => $"{name},"));
            reporter.SetMetadata("Tutorial",
                $"(Learned Game Rules - {learnedGameRules}\nCompleted OnBoards - {completedOnboards}\nOnboard Version - {onboardVersion}\n"
                + $"Tutored Powerups - {powerups}\nShards Unlocked -{shardsUnlocked})");
        }

        /// <summary>Adds a value to crash reports. Values that are too long are truncated.</summary>
        public void SetMetadata(string key, string data) => reporter.SetCustomKey(key, data.Length > MaxValueLength ? data[..MaxValueLength] : data);
    }
}
