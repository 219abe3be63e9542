using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players;

/// <summary>Holds the one profile of the local player, and what everybody has from the start.</summary>
public sealed class CharacterManager() : BaseService(autoInitialize: false)
{
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private ILoadingPhaseTrackingManager _loadingPhaseTracker = null!;
    private ISaveGame _saveGame = null!;

    /// <summary>Always the same object once this has initialised; loading fills it.</summary>
    public PlayerProfile Player { get; private set; } = null!;

    public Stock? DefaultInventory { get; private set; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _loadingPhaseTracker);
        dependencyResolver.Inject(out _saveGame);
    }

    protected override async Task OnInitialize()
    {
        Player = await new ResourceLoadTask<PlayerProfile>("PlayerProfile", "Player Profile", _loadingPhaseTracker).Initialize() ?? new();
        Player.SaveGame = _saveGame;
        DefaultInventory = (await _assets.Initialize())?.GetStageasset<Stock>("default_inventory");
        if (DefaultInventory != null) Player.DefaultInventory = DefaultInventory.Inventory;
    }
}

/// <summary>Yields the player's profile when it is loaded from the saved game.</summary>
public sealed class PlayerProfileLoader : ValueInitializationService<PlayerProfile>
{
    private ISaveGame _saveGame = null!;
    private CharacterManager _characterManager = null!;
    private IPlayerIdProvider _playerIds = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _playerIds);
    }

    protected override async Task<PlayerProfile> OnInitializationStep()
    {
        await _characterManager.Initialize();
        if (_saveGame != null) await _saveGame.Initialize();
        _characterManager.Player.AdoptPlayerId(await _playerIds.Initialize());
        return _characterManager.Player;
    }
}
