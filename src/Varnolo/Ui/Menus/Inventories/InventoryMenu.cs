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
    private readonly Stagenode _pages = new Stagenode("Pages") { new RtlLayout() }.Fill();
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
        var pages = BuildPages();
        var startPage = FindStartPage(pages);
        var tabs = new TabRow([.. pages.Select(static page => page.Name)]) { OpenTab = startPage };
        tabs.Changed = Open;
        for (var i = 0; i < pages.Count; i++) tabs.NewsOf(i).SetUndiscovered(pages[i].Items.Any(IsNew));
        Open(startPage);
        foreach (var page in pages) _pages.Add(page.Node);
        _pages.Add(PagePart.TopRight(Grid.Top, tabs.At(Grid.Margin, Grid.Top)));

        base.EnableView();
        Content!.Get<Curtain>()?.Lower();

        void Open(int tab)
        {
            for (var i = 0; i < pages.Count; i++) pages[i].Node.Active = i == tab;
            tabs.NewsOf(tab).SetUndiscovered(false);
        }
    }

    private List<InventoryPage> BuildPages()
    {
        List<InventoryPage> pages =
        [
            new(Phrases.InventoryBoosts, BuildBoosts(), InventoryItems.Boosts(Player)),
            new(Phrases.InventoryPerks, BuildPerks(), InventoryItems.Perks(Player)),
        ];
        InventoryUnlocks.UnlockStonesWithShard(Player);
        if (InventoryUnlocks.AreStonesUnlocked(Player))
            pages.Add(new(Phrases.InventoryStones, BuildSet(() => InventoryItems.Stones(Player)), InventoryItems.Stones(Player)));
        return pages;
    }

    /// <summary>Returns the first page with new items or, if there are none, the first that isn't empty.</summary>
    private int FindStartPage(List<InventoryPage> pages)
    {
        var pageWithNews = pages.FindIndex(page => page.Items.Any(IsNew));
        if (pageWithNews >= 0) return pageWithNews;
        return Math.Max(0, pages.FindIndex(static page => page.Items.Any()));
    }

    private Stagenode BuildBoosts() => InventoryItems.Boosts(Player).Any()
        ? BuildSet(() => InventoryItems.Boosts(Player), BuildCardsOfMissingBoosts)
        : new Stagenode("No boosts") { LockedNote.BuildForBoosts() }.Fill();

    /// <summary>Builds a locked card for each boost that the player doesn't have, in the order of the levels that unlock them.</summary>
    private IEnumerable<Card> BuildCardsOfMissingBoosts()
    {
        var owned = Player.MultiWareInventory.GetMultiWareContents<Powerup>();
        return
            from kind in BoostKind.All
            where !kind.IsPerk && !owned.Exists(powerup => powerup.ID == kind.PowerupId)
            let level = PowerUps.GetPowerUpData(kind.PowerupId).MinLevel
            orderby level
            select new Card(SlabArt.Sweet(kind.ColorScheme, 40, 12)) { Rarity = RarityLook.Common, Lock = Phrases.CardLock(level) };
    }

    private Stagenode BuildPerks()
    {
        var locked = new Stagenode("Locked") { new Page(), LockedNote.Build(Phrases.InventoryNoPerks, Phrases.InventoryNoPerksText) }.Fill();
        var unlocked = new Stagenode("Unlocked") { new Page(), BuildSet(() => InventoryItems.Perks(Player)) }.Fill();
        InventoryUnlocks.UnlockPerksWithItem(Player);
        // Begin with the right page. The locker would change it only after a few frames.
        locked.Active = !Player.PerksUnlocked;
        unlocked.Active = Player.PerksUnlocked;
        return new Stagenode("Perks")
        {
            new Book(),
            new PerksLockerDisplay(Player) { Locked = locked.Get<Page>()!, Unlocked = unlocked.Get<Page>()! },
            locked,
            unlocked,
        }.Fill();
    }

    /// <summary>Builds a page with a preview of the selected item and the tiles of all items.</summary>
    /// <param name="items">Returns the items that the player has.</param>
    /// <param name="locked">Returns the cards of items that the player can get later.</param>
    private Stagenode BuildSet(Func<IEnumerable<InventoryItemDisplay.ItemCache>> items, Func<IEnumerable<Card>>? locked = null)
    {
        var preview = new InventoryPreviewDisplay();
        var set = new InventoryDisplaySet
        {
            Sources = [Player.MultiWareInventory, Player.Inventory],
            GetInventoryItems = items,
            GetLockedItems = locked ?? (static () => []),
            PreviewDisplay = preview,
            FindMainAction = FindMainAction,
            FindLoadoutAction = FindLoadoutAction,
            IsNew = IsNew,
        };
        set.OnInventoryItemDisplaySelect += MarkAsSeen;
        return new Stagenode("Things")
        {
            new RtlLayout(), PagePart.Left(middle: 610, preview), TileGrid.BelowTabs(new Stagenode("Tiles") { set }.Fill()),
        }.Fill();
    }

    private bool IsNew(InventoryItemDisplay.ItemCache item) => _newWares.Contains(item.AnyWare);

    private void MarkAsSeen(InventoryItemDisplay? display)
    {
        if (display != null) _newWares.Remove(display.Item.AnyWare);
    }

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

    /// <summary>Returns what an item's main button does: use the item, get more boosts, or combine shards.</summary>
    private ItemAction FindMainAction(InventoryDisplaySet set, InventoryItemDisplay.ItemCache item)
    {
        var ware = item.AnyWare;
        if (ware.GetContent<Ball>() is { } stone) return FindActionOfStone(set, stone);
        if (ware.GetContent<Powerup>() is { } powerup)
        {
            if (powerup.IsBoost) return new ItemAction(Phrases.InventoryGetMore, () => Offer(powerup));
            if (Player.Loadout.IsEquipped(powerup)) return ItemAction.Disabled(Phrases.InventoryInUse);
            return new ItemAction(Phrases.InventoryUse, () => Change(set, () => InventoryManager.SetPerk(powerup)));
        }
        if (ware.GetContent<PerkShard>() is { } shard && item.MultiWare.Amount >= shard.RequiredCount)
            return new ItemAction(Phrases.InventoryCombine, () => Combine(set, ware, shard));
        return ItemAction.None;
    }

    private ItemAction FindActionOfStone(InventoryDisplaySet set, Ball stone)
    {
        if (Player.Loadout.GetFirstBall() == stone) return ItemAction.Disabled(Phrases.InventoryInUse);
        return new ItemAction(Phrases.InventoryUse, () => Change(set, () => InventoryManager.SetStone(stone, 0)));
    }

    /// <summary>Returns what the second button does: add a boost to the loadout, if there is a free slot, or remove it.</summary>
    private ItemAction FindLoadoutAction(InventoryDisplaySet set, InventoryItemDisplay.ItemCache item)
    {
        if (item.AnyWare.GetContent<Powerup>() is not { IsBoost: true } boost) return ItemAction.None;
        if (Player.Loadout.IsEquipped(boost)) return new ItemAction(Phrases.InventoryLeave, () => Change(set, () => InventoryManager.RemoveBoost(boost)));
        var hasFreeSlot = Player.Loadout.Boosts.Contains(null);
        if (!hasFreeSlot) return ItemAction.Disabled(Phrases.InventoryTake);
        return new ItemAction(Phrases.InventoryTake, () => Change(set, () => InventoryManager.SetBoost(boost)));
    }

    /// <summary>Changes what the player has or uses, saves it, and updates the page.</summary>
    private void Change(InventoryDisplaySet set, Action change)
    {
        change();
        SaveGame.ScheduleSave();
        set.UpdateDisplay();
    }

    /// <summary>Turns shards into a perk, and selects it.</summary>
    private void Combine(InventoryDisplaySet set, Ware shards, PerkShard shard)
    {
        var isCombined = InventoryManager.CombineShards(shards);
        SaveGame.ScheduleSave();
        if (isCombined) set.RebuildTiles(itemToSelect: new(shard.Perk.OfAmount(1)));
        else set.UpdateDisplay();
    }

    private void Offer(Powerup boost)
    {
        BoosterPurchaseService.SetBoosterPurchaseSource(boost, "inventory");
        UIService.ShowPopup(PopupMenu.BoosterPurchasePopup);
    }

    /// <param name="Items">The items that the player has. Read again each time, because they can change while the menu is open.</param>
    private sealed record InventoryPage(CombinedText Name, Stagenode Node, IEnumerable<InventoryItemDisplay.ItemCache> Items);
}
