/*
 * Sets up a new player with loaded assets and boosts, and serves as that player's ISaveGame.
 * Requests to save, give lives or start infinite lives are only tallied in properties, so that
 * tests can check them without a real save or lives service.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

/// <summary>A new player with the assets that ship with the game.</summary>
sealed class PlayerFixture : ISaveGame, ILives
{
    public PlayerFixture()
    {
        // Assets is initialised before the constructor body runs, so AfterLoad can use it. The
        // boosts are set up last, on the loaded player.
        Player = new() { SaveGame = this };
        Player.AfterLoad(Assets);
        Player.Loadout.SetupBoosts();
    }

    public AssetRepository Assets { get; } = PlayerAssets.Create();
    public PlayerProfile Player { get; }

    public int NextLevel { get; set; } = 1;
    public int SavesAskedFor { get; private set; }
    public int LivesGiven { get; private set; }
    public TimeSpan InfiniteLives { get; private set; }
    public bool AutoInitialize => false;

    public Currency Currency(string id) => Assets.GetStageasset<Currency>(id)!;

    public Ware Ware(string id) => Assets.GetStageasset<Ware>(id)!;

    public Powerup Powerup(string id) => Assets.GetComponent<Powerup>(id)!;

    /// <summary>
    /// Sends the player through JSON into a second profile. BeforeSave has to run before ToJson,
    /// and AfterLoad after Overwrite. The copy gets no SaveGame here.
    /// </summary>
    public PlayerProfile SaveAndLoad()
    {
        Player.BeforeSave(Assets);
        var loaded = new PlayerProfile();
        loaded.Overwrite(Player.ToJson());
        loaded.AfterLoad(Assets);
        return loaded;
    }

    public void ScheduleSave() => SavesAskedFor++;
    public void ForceAdd(int amount) => LivesGiven += amount;
    public void ActivateInfiniteFor(TimeSpan duration) => InfiniteLives += duration;
    public Task Initialize() => Task.CompletedTask;
    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
}
