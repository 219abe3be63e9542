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
/// The skins of one kind: a large preview of the selected one, and below it a tile for each that the player
/// has or can get soon. The skin in use comes first, then the other unlocked ones, then the locked ones.
/// </summary>
internal abstract partial class BaseCosmeticsView<TCollectible> : View, IView<CollectionView> where TCollectible : CataloguedCollectible
{
    private readonly string _walletId;
    private readonly AssetRegistry _assetRegistry;
    private readonly SkinPreview _preview = new();
    private readonly TileGrid _grid = new();
    private readonly Noise _equipNoise = new(UiSounds.Reached, Noise.SlightVariation);
    private readonly Dictionary<string, Card> _tiles = [];
    private readonly List<Card> _secrets = [];
    private List<TCollectible> _cosmeticOptions = [];

    [Injected] private partial ICosmeticsService<TCollectible> CosmeticsService { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    /// <param name="walletId">The ID of the wallet that contains the player's skins of this kind.</param>
    private protected BaseCosmeticsView(CollectionView viewType, string walletId, AssetRegistry assetRegistry)
    {
        ViewType = viewType;
        _walletId = walletId;
        _assetRegistry = assetRegistry;
        Content = new Stagenode($"{viewType}") { _preview, _grid.At(0, TileGrid.Top) }.Fill();
    }

    /// <summary>Raised when there is a skin that the player hasn't looked at.</summary>
    public event Action? OnNewCosmeticAvailable;

    /// <summary>Raised when the player has won a skin in a level, with its picture.</summary>
    public event Action<Cosmetic, Sprite>? OnCosmeticUnlocked;

    public CollectionView ViewType { get; }

    /// <summary>Whether the player has won a skin and hasn't opened this view since.</summary>
    public bool HasNewSkin { get; private set; }

    /// <summary>The tile of an unlocked skin that the player hasn't seen, or null.</summary>
    internal Stagenode? NewTile => _cosmeticOptions.Find(static option => option is { IsUnlocked: true, IsViewed: false }) is { } option
        ? _tiles.GetValueOrDefault(option.Id)?.Node
        : null;

    /// <summary>The pictures for the preview of each skin.</summary>
    internal IEnumerable<Sprite> PreviewImages => _cosmeticOptions.Select(option => GetPreviewImage(option.Id));

    public override void Init()
    {
        base.Init();
        _preview.Equip.OnEquipItem += OnEquipPressed;
        GameEvent.OnLevelIncremented += OnLevelIncremented;
        Own(new Subscription(() => GameEvent.OnLevelIncremented -= OnLevelIncremented));
        LoadSkins().LogFailure("[Collectibles] Could not load the skins");
    }

    /// <summary>Called when the collection opens. Adds the skins that the player has unlocked since the last time.</summary>
    public void MenuOpened()
    {
        CosmeticsService.UnlockCosmetics(GameEvent.GetCurrentSagaLevel());
        PopulateOptions();
        ShowOptions();
    }

    /// <summary>Whether the player has never looked at any skins except those in use.</summary>
    public bool FirstTimeViewed() =>
        CosmeticsService.TryPopulateOptionsFromWallet(_walletId, out var owned)
        && !owned.Exists(static option => option is { IsEquipped: false, IsViewed: true });

    /// <summary>Shows a skin in the preview.</summary>
    public void OnItemSelected(ICollectible collectible)
    {
        if (_cosmeticOptions.Find(option => option.Id == collectible.Id) is not { } chosen) return;
        Track(chosen, "previewed", isNew: !chosen.IsViewed);
        if (!chosen.IsViewed)
        {
            chosen.IsViewed = true;
            CosmeticsService.MarkAsViewed(chosen);
            _tiles[chosen.Id].IsNew = false;
        }
        PopulatePreviewWindow(chosen);
    }

    /// <summary>Equips a skin instead of the previous one.</summary>
    public void OnEquipPressed(BaseCollectible collectible)
    {
        if (collectible is not TCollectible { IsUnlocked: true, IsEquipped: false } chosen) return;
        CosmeticsService.EquipCosmetic(chosen);
        _equipNoise.Play();
        foreach (var option in _cosmeticOptions)
        {
            option.IsEquipped = option.Id == chosen.Id;
            _tiles[option.Id].IsInUse = option.IsEquipped;
        }
        SortCosmeticOptions();
        PopulatePreviewWindow(chosen);
        Track(chosen, "equipped", isNew: false);
    }

    /// <summary>Returns the skin's picture at the size of the preview.</summary>
    protected abstract Sprite GetPreviewImage(string id);

    /// <summary>Returns the ID of the equipped skin in a cosmetics wallet.</summary>
    protected string GetEquippedID(string wallet) => Wallet.TryGetEquippedID(wallet);

    protected override void EnableView()
    {
        base.EnableView();
        ShowOptions();
        // Save all skins as viewed, so that the navigation bar no longer points here. New tiles stay marked until the player leaves.
        foreach (var option in _cosmeticOptions)
        {
            if (!option.IsViewed) CosmeticsService.MarkAsViewed(option);
        }
        HasNewSkin = false;
    }

    protected override void UpdateView() => _grid.Advance();

    private async Task LoadSkins()
    {
        await CosmeticsService.Initialize();
        if (IsDestroyed) return;
        MenuOpened();
        if (HasNewSkin) OnNewCosmeticAvailable?.Invoke();
    }

    private void OnLevelIncremented(int nextLevel)
    {
        // Skins appear in the collection some levels before players can win them.
        if (CosmeticsService.IsNewCosmeticAvailable(nextLevel - 1)) OnNewCosmeticAvailable?.Invoke();
        foreach (var unlocked in CosmeticsService.UnlockCosmetics(nextLevel - 1))
        {
            if (!_assetRegistry.TryGetAsset(unlocked.Id, out var asset)) continue;
            HasNewSkin = true;
            OnCosmeticUnlocked?.Invoke(unlocked.Data, asset.Image);
        }
    }

    /// <summary>Reads the skins that the view shows: the player's own, and those that they can get soon.</summary>
    private void PopulateOptions()
    {
        CosmeticsService.AddVisibleCosmeticsToWallet(GameEvent.GetCurrentSagaLevel());
        CosmeticsService.TryPopulateOptionsFromWallet(_walletId, out _cosmeticOptions);
        // The catalogue may be from a later version and contain skins that this one can't draw.
        _cosmeticOptions.RemoveAll(option => !_assetRegistry.TryGetAsset(option.Id, out _));
        HasNewSkin = _cosmeticOptions.Exists(static option => option is { IsUnlocked: true, IsViewed: false });
        // If the skin in use is no longer in the catalogue, show the default one as equipped. Matches use it, too.
        if (!_cosmeticOptions.Exists(static option => option.IsEquipped)
            && _cosmeticOptions.Find(static option => option.Data.DefaultInventory) is { } defaultOption)
            defaultOption.IsEquipped = true;
    }

    private void ShowOptions()
    {
        if (!Content!.IsSwitchedOn()) return;
        _tiles.Clear();
        _secrets.Clear();
        _grid.Clear();
        foreach (var option in _cosmeticOptions)
        {
            var card = BuildCard(option);
            var touchable = new CosmeticTouchable { Collectible = option };
            touchable.OnItemSelected += OnItemSelected;
            _tiles[option.Id] = card;
            _grid.Add(CombinedText.FromTable(option.Data.ItemName).ToEnglish(), card, touchable);
        }
        ShowSecrets();
        SortCosmeticOptions(atOnce: true);
        if (_cosmeticOptions.Find(static option => option.IsEquipped) is { } equipped) PopulatePreviewWindow(equipped);
    }

    private Card BuildCard(TCollectible option)
    {
        _assetRegistry.TryGetAsset(option.Id, out var asset);
        return new Card(asset!.Image)
        {
            Rarity = SkinPreview.FindRarity(option.Data.Rarity),
            Lock = option.IsUnlocked ? CombinedText.Empty : Phrases.CardLock(option.Data.UnlockLevel),
            IsInUse = option.IsEquipped,
            IsNew = !option.IsViewed,
        };
    }

    /// <summary>Fills the empty places in the grid with silhouettes of skins from later levels.</summary>
    private void ShowSecrets()
    {
        foreach (var cosmetic in CosmeticsService.GetComingCosmetics().Take(_grid.CountFree(_cosmeticOptions.Count)))
        {
            if (!_assetRegistry.TryGetAsset(cosmetic.Id, out var asset)) continue;
            var card = new Card(asset.Image) { Rarity = RarityLook.Locked, Lock = Phrases.CardLock(cosmetic.UnlockLevel), IsSecret = true };
            _secrets.Add(card);
            _grid.Add("Secret", card);
        }
    }

    private void SortCosmeticOptions(bool atOnce = false)
    {
        var options = _cosmeticOptions.OrderByDescending(static option => option.IsEquipped).ThenByDescending(static option => option.IsUnlocked);
        _grid.Arrange([.. options.Select(option => _tiles[option.Id]), .. _secrets], atOnce);
    }

    private void PopulatePreviewWindow(TCollectible chosen)
    {
        _preview.Show(chosen, chosen.Data, GetPreviewImage(chosen.Id));
        foreach (var option in _cosmeticOptions) _tiles[option.Id].IsChosen = option == chosen;
    }

    private void Track(TCollectible option, string action, bool isNew) =>
        Tracking.Track(() => new PreviewCollectibleEvent(new(
            option.Data.ItemType, option.Id, CombinedText.FromTable(option.Data.ItemName).ToEnglish(), option.Data.Rarity, action, isNew.ToString())));
}
