using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Players.Loadouts;

/// <summary>Through it menus and prizes change what the player brings to a match.</summary>
public sealed partial class InventoryManager() : BaseService(autoInitialize: false)
{
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }

    private PlayerProfile _player = null!;

    public void SetPerk(Powerup powerup) => _player.Loadout.EquipPerk(powerup);

    public void SetBoost(Powerup powerup) => _player.Loadout.EquipBoost(powerup);

    public void AddToSlot(Powerup powerup, int slotIndex) => _player.Loadout.EquipBoost(powerup, slotIndex);

    public void AddToSlot(Ball stone, int slotIndex) => _player.Loadout.Balls[slotIndex] = stone;

    public void RemoveStoneFromSlot(int slotIndex) => _player.Loadout.Balls[slotIndex] = null;

    public int GetMultiWareCount<T>(T item) where T : class => _player.MultiWareInventory.GetMultiWareWithContent(item).Amount;

    /// <summary>False for wares that are no shards of a perk, and as long as there are too few.</summary>
    public bool CombineShards(Ware shardWare) => shardWare.GetTag() == PerkShard.StaticTag && CombinePerkShards(shardWare);

    /// <summary>Makes the perk of its shards and puts it into use. Shards that are left over go too.</summary>
    public bool CombinePerkShards(Ware shardWare)
    {
        var shard = shardWare.GetContent<PerkShard>()!;
        var (perk, owned) = (shard.Perk.OfAmount(1), _player.MultiWareInventory);
        if (owned.HasMultiWare(perk) || !owned.MultiItems.Exists(item => item.Ware == shardWare && item.Amount >= shard.RequiredCount)) return false;

        owned.AddMultiWare(perk);
        owned.RemoveMultiWareOfAnyAmount(shardWare.OfAmount(0), removeIfEmpty: true);
        SetPerk(shard.Perk.GetContent<Powerup>()!);
        return true;
    }

    protected override async Task OnInitialize()
    {
        _player = await PlayerProfileLoader.Initialize();
        if (await Assets.Initialize() is { } assets)
        {
            _player.TryForcePerkToPlayer(assets);
            _player.Loadout.AfterLoad(assets);
        }
        ReportWares();
        ReportMultiWares();
        _player.Inventory.InventoryUpdated += ReportWares;
        _player.MultiWareInventory.InventoryUpdated += ReportMultiWares;
    }

    private void ReportWares() => CrashReporter.RegisterInventory(_player.Inventory.Wares.Select(static ware => ware?.ToString()));

    private void ReportMultiWares() => CrashReporter.RegisterMultiWareInventory(_player.MultiWareInventory.MultiItems.Select(static item => ($"{item.Ware}", item.Amount)));
}
