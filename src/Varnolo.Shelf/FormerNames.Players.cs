using Varnolo.Core.Services;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Save;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(Loadout.ILoadout loadout) { public List<Powerup> NonNullPowerups => loadout.EquippedBoosts; }
    extension(Inventory inventory) { public void UpdateInventory() => inventory.RaiseUpdated(); }

    extension(GameStateService saves) { public IReadOnlyDictionary<string, ISaveDataProvider> GameState => saves.ProvidersByName; }
    extension(IGameStateService saves) { public Task<Result<ISaveResult>> Save() => saves.SaveImmediate(); }
}
