using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players;

/// <summary>Holds the profile of the local player, and the default items that all players have.</summary>
public sealed partial class CharacterManager() : BaseService(autoInitialize: false)
{
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <summary>The player's profile. It is created at initialisation and never replaced: loading a save updates this object.</summary>
    public PlayerProfile Player { get; private set; } = null!;

    public Stock? DefaultInventory { get; private set; }

    protected override async Task OnInitialize()
    {
        // The game may ship a profile for new players to begin with.
        var shippedProfile = await new ResourceLoadTask<PlayerProfile>("PlayerProfile", "Player Profile", LoadingPhaseTracker).Initialize();
        Player = shippedProfile ?? new PlayerProfile();
        Player.SaveGame = SaveGame;
        // Lets pictures of faces show what the player is wearing.
        Faces.FindPlayer = () => Player.Outfit;
        var assets = await Assets.Initialize();
        DefaultInventory = assets?.GetStageasset<Stock>("default_inventory");
        if (DefaultInventory != null) Player.DefaultInventory = DefaultInventory.Inventory;
    }
}

/// <summary>Provides the player's profile once it has been loaded from the save.</summary>
public sealed partial class PlayerProfileLoader : ValueInitializationService<PlayerProfile>
{
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial PlayerIdentity? Identity { get; }

    protected override async Task<PlayerProfile> OnInitializationStep()
    {
        await CharacterManager.Initialize();
        await SaveGame.Initialize();
        var player = CharacterManager.Player;
        player.AdoptPlayerId(await PlayerIds.Initialize(), Identity?.IsFormerId(player.PlayerId) == true);
        return player;
    }
}
