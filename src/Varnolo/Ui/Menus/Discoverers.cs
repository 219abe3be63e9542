using System.Collections;
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Match.Online;
using Varnolo.Players;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Knows whether there is something new of one kind, and updates a badge when that changes.</summary>
public abstract class Discoverer : StageletServiceReceiver, Discoverable.UndiscoveredProvider
{
    private bool _hasServices;

    /// <summary>The badge. Defaults to the first one below the node.</summary>
    public Discoverable? Discoverable { get => field ??= FindBadge(); init; }

    public abstract bool HasUndiscovered();

    public virtual int CountUndiscovered() => HasUndiscovered() ? 1 : 0;

    /// <summary>Makes the badge recount what is new. Several components can provide news for one badge.</summary>
    public void UpdateDiscovery()
    {
        if (_hasServices) Discoverable?.UpdateDiscovery(this);
    }

    protected override void OnEnable() => UpdateDiscovery();

    /// <summary>Starts updating the badge. Call this when the services are available.</summary>
    protected void Begin()
    {
        _hasServices = true;
        UpdateDiscovery();
    }

    private protected void Follow(Inventory inventory)
    {
        inventory.InventoryUpdated += UpdateDiscovery;
        Own(new Subscription(() => inventory.InventoryUpdated -= UpdateDiscovery));
        Begin();
    }

    private Discoverable? FindBadge() => IsOnNode ? Node.GetBelow<Discoverable>(onlyActive: false) : null;
}

/// <summary>Shows how many wearable items the player hasn't looked at yet, either of all kinds or only those in one <see cref="Stock"/>.</summary>
internal sealed partial class CustomizationDiscoverer(Stock? wareStock = null) : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    private List<Ware> NewWares => CharacterManager.Player.UndiscoveredInventory.Wares;

    public override bool HasUndiscovered() => NewWares.Exists(IsOfThisKind);

    public override int CountUndiscovered() => NewWares.Count(IsOfThisKind);

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.UndiscoveredInventory);

    private bool IsOfThisKind(Ware ware) => wareStock?.CanHaveWare(ware) ?? ware.HasContent<AvatarComponent>();
}

/// <summary>Marks the inventory while it contains new boosts or perks.</summary>
internal sealed partial class PowerupDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    // Without any boost, the menu is still locked, even if a boost has already been marked as new.
    public override bool HasUndiscovered() => InventoryUnlocks.IsInventoryUnlocked(CharacterManager.Player)
        && CharacterManager.Player.UndiscoveredMultiWareInventory.HasWare(static ware => ware.HasContent<Powerup>());

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Follow(CharacterManager.Player.UndiscoveredMultiWareInventory);
        // The first boost is marked as new before the player receives it, but the menu stays locked until then. So check again when it arrives.
        Follow(CharacterManager.Player.MultiWareInventory);
    }
}

/// <summary>Marks duels as new until the player opens them for the first time.</summary>
internal sealed partial class OnlineDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }

    public override bool HasUndiscovered() => PvPService.IsPvPUnlocked && !CharacterManager.Player.MultiplayerIntroduced;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        UIService.OnMenuChanged += OnMenuChanged;
        Own(new Subscription(() => UIService.OnMenuChanged -= OnMenuChanged));
        Begin();
    }

    private void OnMenuChanged(GameMenu menu)
    {
        if (menu != GameMenu.Pvp || !HasUndiscovered()) return;
        CharacterManager.Player.MultiplayerIntroduced = true;
        SaveGame.ScheduleSave();
        UpdateDiscovery();
    }
}

/// <summary>Marks the advert chest while the player can open it.</summary>
public sealed partial class AdDiscoverer : Discoverer, AdListener, GachaManager.OpenGachaBoxCompleteListener
{
    private const float SecondsToSettle = .2f;

    [Injected] private partial AdCounterService AdCounterService { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial GachaManager GachaManager { get; }

    public override bool HasUndiscovered() => !AdCounterService.IsOnCooldown && Ads.IsAdAvailable;

    public void OnAdAvailable() => UpdateDiscovery();

    public void OnAdCompleted() => UpdateSoon();

    public void OnAdSkipped() => UpdateSoon();

    public void OnAdFailed() => UpdateSoon();

    public void OnOpenGachaBoxComplete() => UpdateSoon();

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Ads.AddAdListener(this);
        GachaManager.AddOpenGachaBoxCompleteListener(this);
        AdCounterService.Counter.CounterFinished += UpdateDiscovery;
        Own(
            new Subscription(() => Ads.RemoveAdListener(this)),
            new Subscription(() => GachaManager.RemoveOpenGachaBoxCompleteListener(this)),
            new Subscription(() => AdCounterService.Counter.CounterFinished -= UpdateDiscovery));
        Begin();
    }

    /// <summary>Updates the badge after a short delay, because the chest is only marked as opened after the advert's callbacks.</summary>
    private void UpdateSoon()
    {
        if (Node.IsSwitchedOn()) StartRoutine(Settle());

        IEnumerator Settle()
        {
            yield return Wait.Seconds(SecondsToSettle);
            UpdateDiscovery();
        }
    }
}
