using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Cosmetics;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Wallets;
using Varnolo.Sound;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>
/// The skins of one kind: a large preview of the selected one, and below it a tile for each. A skin appears here with a padlock some levels before the player
/// can win it.
/// </summary>
internal abstract partial class BaseCosmeticsView<TCollectible> : View, IView<CollectionView> where TCollectible : CataloguedCollectible
{
    private readonly AssetRegistry _assetRegistry;
    private readonly SkinPreview _preview = new();
    private readonly SkinTiles _tiles;
    private readonly Noise _equipNoise = new(UiSounds.Reached, Noise.SlightVariation);

    /// <summary>The player's skins, with or without a padlock.</summary>
    private List<TCollectible> _skins = [];

    [Injected] private partial ICosmeticsService<TCollectible> CosmeticsService { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    private protected BaseCosmeticsView(CollectionView viewType, AssetRegistry assetRegistry)
    {
        ViewType = viewType;
        _assetRegistry = assetRegistry;
        _tiles = new(assetRegistry, OnItemSelected);
        Content = new Stagenode($"{viewType}") { new RtlLayout(), TileGrid.BelowTabs(_tiles.Build()), PagePart.Left(640, _preview) }.Fill();
    }

    /// <summary>Raised when there is a skin that the player hasn't looked at. It may still be locked.</summary>
    public event Action? OnNewCosmeticAvailable;

    /// <summary>Raised when the player has won a skin in a level, with its picture.</summary>
    public event Action<Cosmetic, Sprite>? OnCosmeticUnlocked;

    public CollectionView ViewType { get; }

    /// <summary>Whether the player has won a skin and hasn't opened this view since.</summary>
    public bool HasNewSkin { get; private set; }

    /// <summary>The tile of a skin that the player has won and hasn't looked at, or null.</summary>
    internal Stagenode? NewTile => _skins.Find(IsNew) is { } newSkin ? _tiles.Find(newSkin.Id) : null;

    /// <summary>The pictures for the preview of each skin.</summary>
    internal IEnumerable<Sprite> PreviewImages => _skins.Select(skin => GetPreviewImage(skin.Id));

    public override void Init()
    {
        base.Init();
        _preview.EquipTouchable.OnEquipItem += OnEquipPressed;
        GameEvent.OnLevelIncremented += OnLevelIncremented;
        Own(new Subscription(() => GameEvent.OnLevelIncremented -= OnLevelIncremented));
        LoadSkins().LogFailure("[Collectibles] Could not load the skins");
    }

    /// <summary>Called when the collection opens.</summary>
    public void MenuOpened() => UpdateSkins();

    /// <summary>Whether the player has never looked at any skins except those in use.</summary>
    public bool FirstTimeViewed()
    {
        var owned = CosmeticsService.GetCosmetics();
        return owned.Count > 0 && !owned.Exists(static skin => skin is { IsEquipped: false, IsViewed: true });
    }

    /// <summary>Shows a skin in the preview.</summary>
    public void OnItemSelected(ICollectible collectible)
    {
        if (_skins.Find(skin => skin.Id == collectible.Id) is not { } chosen) return;
        Track(chosen, "previewed", isNew: !chosen.IsViewed);
        if (!chosen.IsViewed)
        {
            chosen.IsViewed = true;
            CosmeticsService.MarkAsViewed(chosen);
        }
        Select(chosen);
    }

    /// <summary>Equips a skin instead of the previous one.</summary>
    public void OnEquipPressed(BaseCollectible collectible)
    {
        if (collectible is not TCollectible { IsUnlocked: true, IsEquipped: false } chosen) return;
        CosmeticsService.EquipCosmetic(chosen);
        _equipNoise.Play();
        foreach (var skin in _skins) skin.IsEquipped = skin.Id == chosen.Id;
        _tiles.Sort();
        Select(chosen);
        Track(chosen, "equipped", isNew: false);
    }

    /// <summary>Returns the skin's picture at the size of the preview.</summary>
    protected abstract Sprite GetPreviewImage(string id);

    /// <summary>Returns the ID of the equipped skin in a cosmetics wallet.</summary>
    protected string GetEquippedID(string wallet) => Wallet.GetEquippedId(wallet);

    protected override void EnableView()
    {
        base.EnableView();
        ShowSkins();
        // Save all skins as viewed, so that the navigation bar no longer points here. New tiles stay marked until the player leaves.
        foreach (var skin in _skins)
        {
            if (!skin.IsViewed) CosmeticsService.MarkAsViewed(skin);
        }
        HasNewSkin = false;
    }

    protected override void UpdateView() => _tiles.Advance();

    private static bool IsNew(TCollectible skin) => skin is { IsUnlocked: true, IsViewed: false };

    private async Task LoadSkins()
    {
        await CosmeticsService.Initialize();
        if (IsDestroyed) return;
        UpdateSkins();
        if (HasNewSkin) OnNewCosmeticAvailable?.Invoke();
    }

    private void OnLevelIncremented(int nextLevel)
    {
        var wonLevel = nextLevel - 1;
        if (CosmeticsService.IsNewCosmeticAvailable(wonLevel)) OnNewCosmeticAvailable?.Invoke();
        foreach (var wonSkin in CosmeticsService.UnlockCosmetics(wonLevel))
        {
            if (!_assetRegistry.TryGetAsset(wonSkin.Id, out var asset)) continue;
            HasNewSkin = true;
            OnCosmeticUnlocked?.Invoke(wonSkin.Data, asset.Image);
        }
    }

    /// <summary>Gives the player all skins up to the last level that they have won, and shows them.</summary>
    private void UpdateSkins()
    {
        var wonLevel = GameEvent.GetCurrentSagaLevel();
        // The default skin must come first, because only the first one in the wallet is equipped.
        CosmeticsService.AddVisibleCosmeticsToWallet(wonLevel);
        CosmeticsService.UnlockCosmetics(wonLevel);
        ReadSkins();
        ShowSkins();
    }

    /// <summary>Reads the player's skins. Changes nothing that is saved.</summary>
    private void ReadSkins()
    {
        _skins = CosmeticsService.GetCosmetics();
        // The catalogue may be from a later version and contain skins that this one can't draw.
        _skins.RemoveAll(skin => !_assetRegistry.TryGetAsset(skin.Id, out _));
        HasNewSkin = _skins.Exists(IsNew);
        // If this version can't draw the skin in use, matches show the default one. A skin that has only left the catalogue stays in use.
        var canDrawEquipped = _assetRegistry.TryGetAsset(Wallet.GetEquippedId(CosmeticsService.KindId), out _);
        if (!canDrawEquipped && FindDefaultSkin() is { } defaultSkin) defaultSkin.IsEquipped = true;
    }

    private TCollectible? FindDefaultSkin() => _skins.Find(static skin => skin.Data.DefaultInventory);

    private void ShowSkins()
    {
        if (!Content!.IsSwitchedOn()) return;
        _tiles.Show(_skins, CosmeticsService.GetComingCosmetics());
        if ((_skins.Find(static skin => skin.IsEquipped) ?? FindDefaultSkin()) is { } skin) Select(skin);
    }

    private void Select(TCollectible skin)
    {
        _preview.Show(skin, skin.Data, GetPreviewImage(skin.Id));
        _tiles.UpdateMarks(selected: skin);
    }

    private void Track(TCollectible skin, string action, bool isNew) =>
        Tracking.Track(() => new PreviewCollectibleEvent(new(
            skin.Data.ItemType, skin.Id, CombinedText.FromTable(skin.Data.ItemName).ToEnglish(), skin.Data.Rarity, action, isNew.ToString())));
}
