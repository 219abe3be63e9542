using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players.Loadouts;

/// <summary>
/// Lets menus and prizes change what the player brings to a match. That is the <see cref="Loadout"/>. What the player owns is in two inventories:
/// one for wares that players can own only once, and the <see cref="MultiWareInventory"/> for those with a count, such as boosts.
/// </summary>
public sealed partial class InventoryManager() : BaseService(autoInitialize: false)
{
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    private PlayerProfile _player = null!;

    public void SetPerk(Powerup powerup) => Change(loadout => loadout.EquipPerk(powerup));

    public void SetBoost(Powerup powerup) => Change(loadout => loadout.EquipBoost(powerup));

    /// <summary>Removes the boost from the loadout, which frees its slot.</summary>
    public void RemoveBoost(Powerup powerup)
    {
        var slot = _player.Loadout.Boosts.FindIndex(boost => Powerup.Equals(boost, powerup));
        if (slot >= 0) Change(loadout => loadout.EquipBoost(powerup: null, slot));
    }

    public void SetStone(Ball stone, int slotIndex) => Change(loadout => loadout.Balls[slotIndex] = stone);

    /// <summary>
    /// Turns shards into their perk and equips it. Excess shards are removed too. Returns false if the player has too few shards or already has the perk, or if
    /// the ware isn't a perk shard.
    /// </summary>
    public bool CombineShards(Ware shardWare)
    {
        if (shardWare.GetContent<PerkShard>() is not { } shard) return false;
        var perkWare = shard.Perk;
        var inventory = _player.MultiWareInventory;
        if (inventory.HasMultiWare(perkWare.OfAmount(1))) return false;
        var hasEnoughShards = inventory.MultiItems.Exists(item => item.Ware == shardWare && item.Amount >= shard.RequiredCount);
        if (!hasEnoughShards) return false;
        inventory.AddMultiWare(perkWare.OfAmount(1));
        inventory.RemoveEntry(shardWare);
        SetPerk(perkWare.GetContent<Powerup>()!);
        return true;
    }

    public int GetMultiWareCount<T>(T item) where T : class => _player.MultiWareInventory.GetMultiWareWithContent(item).Amount;

    /// <summary>Adds the player's tutorial progress to crash reports. Must be called whenever the progress changes.</summary>
    public void ReportTutorial() => CrashReporter.RegisterTutorial(
        _player.LearnedGameRules, _player.CompletedOnboards, _player.OnboardVersion,
        _player.TutoredPowerUps.OfType<Powerup>().Select(static powerup => powerup.ID), _player.ShardsUnlocked);

    /// <summary>Adds the player's loadout to crash reports. Must be called when a match has changed it.</summary>
    public void ReportLoadout()
    {
        var loadout = _player.Loadout;
        CrashReporter.RegisterLoadout(
            stone: loadout.GetFirstBall()?.ID, boosts: loadout.EquippedBoosts.Select(boost => (boost.ID, _player.GetPowerupAmount(boost))));
    }

    protected override async Task OnInitialize()
    {
        _player = await PlayerProfileLoader.Initialize();
        if (await Assets.Initialize() is { } assets)
        {
            _player.Loadout.AfterLoad(assets);
            _player.GivePerkOfStarChest(assets);
        }
        ReportWares();
        ReportMultiWares();
        ReportLoadout();
        ReportTutorial();
        _player.Inventory.InventoryUpdated += ReportWares;
        _player.MultiWareInventory.InventoryUpdated += ReportMultiWares;
    }

    /// <summary>Changes the loadout, and reports it.</summary>
    internal void Change(Action<Loadout> change)
    {
        change(_player.Loadout);
        ReportLoadout();
    }

    private void ReportWares() => CrashReporter.RegisterInventory(_player.Inventory.Wares.Select(static ware => ware?.ID));

    private void ReportMultiWares() =>
        CrashReporter.RegisterMultiWareInventory(_player.MultiWareInventory.MultiItems.Select(static item => ($"{item.Ware}", item.Amount)));
}
