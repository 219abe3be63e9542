using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>The player's boosts, perks and stones, with their effects. The menu is rebuilt whenever the player opens it.</summary>
internal sealed partial class InventoryMenu : PlaceMenu
{
    private readonly Stagenode _pages = new Stagenode("Pages").Fill();
    private readonly HashSet<Ware> _newWares = [];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial BoosterPurchaseService BoosterPurchaseService { get; }

    public InventoryMenu() => Content = new Stagenode("Inventory") { BuildEvening(), _pages }.Fill();

    public override GameMenu ViewType => GameMenu.Inventory;

    private PlayerProfile Player => CharacterManager.Player;

    protected override void EnableView()
    {
        foreach (var child in _pages.Children.ToArray()) child.DestroyNow();
        Discover();
        List<(CombinedText Name, Stagenode Page, IEnumerable<InventoryItemDisplay.ItemCache> Items)> pages =
        [
            (Phrases.InventoryBoosts, BuildBoosts(), InventoryItems.Boosts(Player)),
            (Phrases.InventoryPerks, BuildPerks(), InventoryItems.Perks(Player)),
        ];
        if (!StonesLockerDisplay.ShouldLock(Player))
            pages.Add((Phrases.InventoryStones, BuildSet(() => InventoryItems.Stones(Player)), InventoryItems.Stones(Player)));
        // Open the first page with new items or, if there are none, the first that isn't empty.
        var startPage = pages.FindIndex(page => page.Items.Any(IsNew));
        if (startPage < 0) startPage = Math.Max(0, pages.FindIndex(static page => page.Items.Any()));
        var tabs = new TabRow([.. pages.Select(static page => page.Name)]) { OpenTab = startPage };
        tabs.Changed = Open;
        for (var i = 0; i < pages.Count; i++) tabs.NewsOf(i).SetUndiscovered(pages[i].Items.Any(IsNew));
        Open(startPage);
        foreach (var (_, page, _) in pages) _pages.Add(page);
        _pages.Add(tabs.At(Grid.Margin, Grid.Top));

        base.EnableView();
        Content!.Get<Curtain>()?.Lower();

        void Open(int tab)
        {
            for (var i = 0; i < pages.Count; i++) pages[i].Page.Active = i == tab;
            tabs.NewsOf(tab).SetUndiscovered(false);
        }
    }

    private Stagenode BuildBoosts() => BuildSet(() => InventoryItems.Boosts(Player), () =>
        from kind in BoostKind.All
        where !kind.IsPerk && Player.MultiWareInventory.GetMultiWareContents<Powerup>().TrueForAll(owned => owned.ID != kind.PowerupId)
        let level = PowerUps.GetPowerUpData(kind.PowerupId).MinLevel
        orderby level
        select new Card(SlabArt.Sweet(kind.ColorScheme, 40, 12)) { Rarity = RarityLook.Common, Lock = Phrases.CardLock(level) });

    private Stagenode BuildPerks()
    {
        var locked = new Stagenode("Locked") { new Page(), LockedNote.Build(Phrases.InventoryNoPerks, Phrases.InventoryNoPerksText) }.Fill();
        var unlocked = new Stagenode("Unlocked") { new Page(), BuildSet(() => InventoryItems.Perks(Player)) }.Fill();
        unlocked.Active = false;
        return new Stagenode("Perks")
        {
            new Book(),
            new PerksLockerDisplay(Player) { Locked = locked.Get<Page>()!, Unlocked = unlocked.Get<Page>()! },
            locked,
            unlocked,
        }.Fill();
    }

    private Stagenode BuildSet(Func<IEnumerable<InventoryItemDisplay.ItemCache>> items, Func<IEnumerable<Card>>? locked = null)
    {
        InventoryDisplaySet set = null!;
        var preview = new InventoryPreviewDisplay { FindUse = item => FindUse(item, set), FindSlot = item => FindSlot(item, set) };
        set = new()
        {
            Sources = [Player.MultiWareInventory, Player.Inventory], GetInventoryItems = items, GetLockedItems = locked ?? (static () => []),
            PreviewDisplay = preview,
            IsNew = IsNew,
        };
        set.OnInventoryItemDisplaySelect += display =>
        {
            if (display?.Item.MultiWare.Ware is { } ware) _newWares.Remove(ware);
        };
        return new Stagenode("Things") { (Stagenode)preview, new Stagenode("Tiles") { set }.Fill() }.Fill();
    }

    private bool IsNew(InventoryItemDisplay.ItemCache item) => item.MultiWare.Ware is { } ware && _newWares.Contains(ware);

    /// <summary>Marks all items as seen, so that the navigation bar no longer points to them. New ones stay highlighted until the player leaves.</summary>
    private void Discover()
    {
        var undiscovered = Player.UndiscoveredMultiWareInventory;
        _newWares.Clear();
        _newWares.UnionWith(undiscovered.Wares);
        if (_newWares.Count == 0) return;
        foreach (var ware in _newWares) undiscovered.RemoveWare(ware);
        SaveGame.ScheduleSave();
    }

    /// <summary>
    /// Returns the label and the action of an item's main button: use the item, get more boosts, or combine shards. The action is null if the item is
    /// already in use. Without enough shards, there is no button.
    /// </summary>
    private (CombinedText Words, Action? Use) FindUse(InventoryItemDisplay.ItemCache item, InventoryDisplaySet set)
    {
        if (item.Ware?.GetContent<Ball>() is { } stone)
            return Player.Loadout.GetFirstBall() == stone
                ? (Phrases.InventoryInUse, null)
                : (Phrases.InventoryUse, () => Change(set, () => InventoryManager.AddToSlot(stone, 0)));
        var ware = item.MultiWare.Ware!;
        if (ware.GetContent<Powerup>() is { } powerup)
            return powerup.IsBoost ? (Phrases.InventoryGetMore, () => Offer(powerup))
                : Player.Loadout.IsEquipped(powerup) ? (Phrases.InventoryInUse, null)
                : (Phrases.InventoryUse, () => Change(set, () => InventoryManager.SetPerk(powerup)));
        return ware.GetContent<PerkShard>() is { } shard && item.MultiWare.Amount >= shard.RequiredCount
            ? (Phrases.InventoryCombine, () => Change(set, () => Combine(ware, shard, set)))
            : (CombinedText.Empty, null);
    }

    /// <summary>Returns the label and the action of the button that adds a boost to the loadout, if there is a free slot, or removes it.</summary>
    private (CombinedText Words, Action? Use) FindSlot(InventoryItemDisplay.ItemCache item, InventoryDisplaySet set)
    {
        if (item.MultiWare.Ware?.GetContent<Powerup>() is not { IsBoost: true } boost) return (CombinedText.Empty, null);
        return Player.Loadout.IsEquipped(boost) ? (Phrases.InventoryLeave, () => Change(set, () => InventoryManager.RemoveBoost(boost)))
            : (Phrases.InventoryTake, Player.Loadout.Boosts.Contains(null) ? () => Change(set, () => InventoryManager.SetBoost(boost)) : null);
    }

    private void Change(InventoryDisplaySet set, Action change)
    {
        change();
        SaveGame.ScheduleSave();
        set.UpdateDisplay();
    }

    private void Combine(Ware shards, PerkShard shard, InventoryDisplaySet set)
    {
        if (InventoryManager.CombineShards(shards)) set.ToSelect = new(shard.Perk.OfAmount(1));
    }

    private void Offer(Powerup boost)
    {
        BoosterPurchaseService.SetBoosterPurchaseSource(boost, "inventory");
        UIService.ShowPopup(PopupMenu.BoosterPurchasePopup);
    }
}
