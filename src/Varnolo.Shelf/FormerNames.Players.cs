using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.OlderSave;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(InventoryManager manager) { public bool CombinePerkShards(Ware shardWare) => manager.CombineShards(shardWare); }
    extension(Loadout.ILoadout loadout) { public List<Powerup> NonNullPowerups => loadout.EquippedBoosts; }
    extension(Inventory inventory) { public void UpdateInventory() => inventory.RaiseUpdated(); }
    extension(OlderGameStateService service) { public void UpdateCachedValueAfterCloudRecovery(OlderGameState state) => service.ReplaceState(state); }
    extension(PlayerProfile profile) { public void TryForcePerkToPlayer(AssetRepository assets) => profile.GivePerkOfStarBox(assets); }

    extension(PlayerSessionData data)
    {
        public void UpdateTotalTimePlayed(ITrackingManager? tracking = null) => data.EndCurrentSession(tracking);
        public void SetSessionCompleted(int minutes, ITrackingManager? tracking = null) => data.AddSession(minutes, tracking);
        public void UpdateDayOfLastSession(ITrackingManager? tracking = null, NotificationFrequencyData? notifications = null) =>
            data.StartNewDayIfNeeded(tracking, notifications);
    }

    extension(IWalletDataProvider wallet)
    {
        public ICollectible? RetrieveCollectibleFromWallet(string kindId, string collectibleId) => wallet.FindCosmetic(kindId, collectibleId);
    }

    extension(GameStateService saves) { public IReadOnlyDictionary<string, ISaveDataProvider> GameState => saves.ProvidersByName; }
    extension(IGameStateService saves) { public Task<Result<ISaveResult>> Save() => saves.SaveImmediate(); }
}
