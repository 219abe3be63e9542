using Stagix;
using Varnolo.Art;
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
/// The skins of one kind: a large preview of the selected one, and below it a tile for each. The skin in use comes first, then the other unlocked ones, then
/// those that the player can win soon, and finally silhouettes of later ones.
/// </summary>
internal abstract partial class BaseCosmeticsView<TCollectible> : View, IView<CollectionView> where TCollectible : CataloguedCollectible
{
    private readonly AssetRegistry _assetRegistry;
    private readonly SkinPreview _preview = new();
    private readonly TileGrid _grid = new();
    private readonly Noise _equipNoise = new(UiSounds.Reached, Noise.SlightVariation);
    private readonly Dictionary<string, Card> _tiles = [];
    private readonly List<Card> _secrets = [];
    private List<TCollectible> _skins = [];

    [Injected] private partial ICosmeticsService<TCollectible> CosmeticsService { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    private protected BaseCosmeticsView(CollectionView viewType, AssetRegistry assetRegistry)
    {
        ViewType = viewType;
        _assetRegistry = assetRegistry;
        Content = new Stagenode($"{viewType}") { _preview, _grid.At(0, TileGrid.Top) }.Fill();
    }

    /// <summary>Raised when there is a skin that the player hasn't looked at. It may still be locked.</summary>
    public event Action? OnNewCosmeticAvailable;

    /// <summary>Raised when the player has won a skin in a level, with its picture.</summary>
    public event Action<Cosmetic, Sprite>? OnCosmeticUnlocked;

    public CollectionView ViewType { get; }

    /// <summary>Whether the player has won a skin and hasn't opened this view since.</summary>
    public bool HasNewSkin { get; private set; }

    /// <summary>The tile of an unlocked skin that the player hasn't seen, or null.</summary>
    internal Stagenode? NewTile
    {
        get
        {
            var newSkin = _skins.Find(static skin => skin is { IsUnlocked: true, IsViewed: false });
            return newSkin == null ? null : _tiles.GetValueOrDefault(newSkin.Id)?.Node;
        }
    }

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
            _tiles[chosen.Id].IsNew = false;
        }
        ShowInPreview(chosen);
    }

    /// <summary>Equips a skin instead of the previous one.</summary>
    public void OnEquipPressed(BaseCollectible collectible)
    {
        if (collectible is not TCollectible { IsUnlocked: true, IsEquipped: false } chosen) return;
        CosmeticsService.EquipCosmetic(chosen);
        _equipNoise.Play();
        foreach (var skin in _skins)
        {
            skin.IsEquipped = skin.Id == chosen.Id;
            _tiles[skin.Id].IsInUse = skin.IsEquipped;
        }
        SortTiles();
        ShowInPreview(chosen);
        Track(chosen, "equipped", isNew: false);
    }

    /// <summary>Returns the skin's picture at the size of the preview.</summary>
    protected abstract Sprite GetPreviewImage(string id);

    /// <summary>Returns the ID of the equipped skin in a cosmetics wallet.</summary>
    protected string GetEquippedID(string wallet) => Wallet.GetEquippedId(wallet);

    protected override void EnableView()
    {
        base.EnableView();
        ShowTiles();
        // Save all skins as viewed, so that the navigation bar no longer points here. New tiles stay marked until the player leaves.
        foreach (var skin in _skins)
        {
            if (!skin.IsViewed) CosmeticsService.MarkAsViewed(skin);
        }
        HasNewSkin = false;
    }

    protected override void UpdateView() => _grid.Advance();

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
        // A skin first appears in the collection with a padlock. The player wins it some levels later.
        if (CosmeticsService.IsNewCosmeticAvailable(wonLevel)) OnNewCosmeticAvailable?.Invoke();
        foreach (var wonSkin in CosmeticsService.UnlockCosmetics(wonLevel))
        {
            if (!_assetRegistry.TryGetAsset(wonSkin.Id, out var asset)) continue;
            HasNewSkin = true;
            OnCosmeticUnlocked?.Invoke(wonSkin.Data, asset.Image);
        }
    }

    /// <summary>Unlocks the skins that the player has won, and shows all of them again.</summary>
    private void UpdateSkins()
    {
        var level = GameEvent.GetCurrentSagaLevel();
        CosmeticsService.UnlockCosmetics(level);
        // The skins that the player can win soon are added as locked ones.
        CosmeticsService.AddVisibleCosmeticsToWallet(level);
        ReadSkins();
        ShowTiles();
    }

    /// <summary>Reads the player's skins. Changes nothing that is saved.</summary>
    private void ReadSkins()
    {
        _skins = CosmeticsService.GetCosmetics();
        // The catalogue may be from a later version and contain skins that this one can't draw.
        _skins.RemoveAll(skin => !_assetRegistry.TryGetAsset(skin.Id, out _));
        HasNewSkin = _skins.Exists(static skin => skin is { IsUnlocked: true, IsViewed: false });
        // If the skin in use is no longer in the catalogue, show the default one as equipped. Matches use it, too.
        if (!_skins.Exists(static skin => skin.IsEquipped)
            && _skins.Find(static skin => skin.Data.DefaultInventory) is { } defaultSkin)
            defaultSkin.IsEquipped = true;
    }

    private void ShowTiles()
    {
        if (!Content!.IsSwitchedOn()) return;
        _tiles.Clear();
        _secrets.Clear();
        _grid.Clear();
        foreach (var skin in _skins)
        {
            var card = BuildCard(skin);
            var touchable = new CosmeticTouchable { Collectible = skin };
            touchable.OnItemSelected += OnItemSelected;
            _tiles[skin.Id] = card;
            _grid.Add(CombinedText.FromTable(skin.Data.ItemName).ToEnglish(), card, touchable);
        }
        ShowSecrets();
        SortTiles(atOnce: true);
        if (_skins.Find(static skin => skin.IsEquipped) is { } equipped) ShowInPreview(equipped);
    }

    private Card BuildCard(TCollectible skin)
    {
        _assetRegistry.TryGetAsset(skin.Id, out var asset);
        return new Card(asset!.Image)
        {
            Rarity = SkinPreview.FindRarity(skin.Data.Rarity),
            Lock = skin.IsUnlocked ? CombinedText.Empty : Phrases.CardLock(skin.Data.UnlockLevel),
            IsInUse = skin.IsEquipped,
            IsNew = !skin.IsViewed,
        };
    }

    /// <summary>Fills the empty places in the grid with silhouettes of skins from later levels.</summary>
    private void ShowSecrets()
    {
        foreach (var cosmetic in CosmeticsService.GetComingCosmetics().Take(_grid.CountFree(_skins.Count)))
        {
            if (!_assetRegistry.TryGetAsset(cosmetic.Id, out var asset)) continue;
            var card = new Card(asset.Image) { Rarity = RarityLook.Locked, Lock = Phrases.CardLock(cosmetic.UnlockLevel), IsSecret = true };
            _secrets.Add(card);
            _grid.Add("Secret", card);
        }
    }

    private void SortTiles(bool atOnce = false)
    {
        var sortedSkins = _skins.OrderByDescending(static skin => skin.IsEquipped).ThenByDescending(static skin => skin.IsUnlocked);
        _grid.Arrange([.. sortedSkins.Select(skin => _tiles[skin.Id]), .. _secrets], atOnce);
    }

    private void ShowInPreview(TCollectible chosen)
    {
        _preview.Show(chosen, chosen.Data, GetPreviewImage(chosen.Id));
        foreach (var skin in _skins) _tiles[skin.Id].IsChosen = skin == chosen;
    }

    private void Track(TCollectible skin, string action, bool isNew) =>
        Tracking.Track(() => new PreviewCollectibleEvent(new(
            skin.Data.ItemType, skin.Id, CombinedText.FromTable(skin.Data.ItemName).ToEnglish(), skin.Data.Rarity, action, isNew.ToString())));
}
