using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Sound;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>
/// Dressing up: the player's avatar, large and alive, and below it what it could wear. What is his he puts on with a
/// tap; anything else he tries on, and learns what it costs.
/// </summary>
public sealed partial class AvatarCosmeticsView : View, IView<CollectionView>
{
    private const float StageTop = 288, StageHeight = 560, SpacesTop = 868, ColorsTop = 972, TilesTop = 1040;

    private static readonly string[] Spaces =
        [AvatarSpaces.Hair, AvatarSpaces.Hats, AvatarSpaces.Clothes, AvatarSpaces.Glasses, AvatarSpaces.Jewelry, AvatarSpaces.FacialHair, AvatarSpaces.Eyes, AvatarSpaces.Nose, AvatarSpaces.Mouth, AvatarSpaces.Body];

    private readonly Till _till = new();
    private readonly Noise _cloth = new(UiSounds.Cloth, .06f), _glass = new(UiSounds.Glasses, .06f);
    private readonly AvatarPreviewDisplay _preview;
    private readonly ColorSelectSetDisplay _colors;
    private readonly AvatarFigure _figure = new();
    private readonly Picture _ground = new();
    private readonly TileGrid _grid = new();
    private readonly MainButton _get = new(CombinedText.Empty);
    private readonly Dictionary<string, (Picture Slab, Badge Badge)> _spaces = [];
    private readonly List<(Ware Ware, Card Card)> _tiles = [];
    private string _space = Spaces[0];
    private Ware? _wanted;

    [Injected] private partial IAvatarService AvatarService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }

    public AvatarCosmeticsView()
    {
        _preview = new(() => AvatarService?.PlayerAvatarSet?.PlayerAvatar);
        _colors = new() { Look = () => Player.CurrentLook };
        _colors.ColorChanged += () => SaveGame.ScheduleSave();
        _get.Clicked = Get;
        var stage = new Stagenode("Stage", Grid.Box(Grid.Margin, StageTop, 1000, StageHeight))
        {
            new Mask { Corner = 48 }, new Stagenode("Ground") { _ground }.Fill(),
            new Stagenode("Avatar", Rect.Around(0, -64, 580, 580)) { _figure, new Button(() => Play(Expressions.Poke)) { Springs = false } },
        };
        Content = new Stagenode("Avatar") { stage, BuildSpaces(), _colors.Drops.At(Grid.Margin, ColorsTop), _grid.At(0, TilesTop, 1080, Grid.Bar - TilesTop), _get.At(580, StageTop + StageHeight - 176, 440) }.Fill();
    }

    /// <summary>There is something that the player has not looked at.</summary>
    public event Action? OnNewCosmeticAvailable;

    public CollectionView ViewType => CollectionView.Avatar;

    /// <summary>How many the player has and has not looked at.</summary>
    public int NewCount => Player.UndiscoveredInventory.Wares.Count(AvatarPreviewDisplay.CanShowWare);

    private PlayerProfile Player => CharacterManager.Player;

    /// <summary>Has everything painted in the player's skin before anybody opens a space.</summary>
    public Stagenode PaintAhead() => Curtain.PaintAhead(AvatarPieces.All.Keys.Select(piece => new Stagenode("Tile", Rect.Around(0, 0, 160, 160)) { new Picture(StillArt.Tile(piece, Skin)) }));

    public void Check()
    {
        if (NewCount > 0) OnNewCosmeticAvailable?.Invoke();
    }

    protected override void EnableView()
    {
        base.EnableView();
        MenuOpened();
    }

    /// <summary>The player comes to dress up.</summary>
    public void MenuOpened()
    {
        if (!Content!.IsSwitchedOn()) return;
        AvatarService.TransitionToPlayer();
        _ground.Sprite = AvatarGround.Of(AvatarScene.OfLevel(SaveGame.NextLevel));
        _figure.Avatar = _preview.Avatar;
        OpenSpace(_space);
    }

    protected override void DisableView()
    {
        MenuLeft();
        base.DisableView();
    }

    /// <summary>What is only tried on stays here.</summary>
    public void MenuLeft()
    {
        if (_preview.Avatar != null) _preview.ClearPreviewing();
    }

    protected override void UpdateView()
    {
        _figure.Avatar = _preview.Avatar;
        _grid.Advance();
    }

    private Color Skin => Player.CurrentLook?.GetTraitValue("Skin")?.Color ?? AvatarColours.Skin.Colors[1];

    private Stagenode BuildSpaces()
    {
        var row = new Stagenode("Spaces", Grid.Box(Grid.Margin, SpacesTop, 1000, 92));
        for (var i = 0; i < Spaces.Length; i++)
        {
            var (space, slab, badge) = (Spaces[i], new Picture(), new Badge());
            _spaces[space] = (slab, badge);
            row.Add(new Stagenode(space, Rect.Around((i - (Spaces.Length - 1) / 2f) * 101, 0, 92, 92))
            {
                slab, new Stagenode("Sign") { new Picture(AvatarGround.SignOf(space)) }.Fill(14), new Button(() => OpenSpace(space)), badge.OnCorner(40),
            });
        }
        return row;
    }

    private void OpenSpace(string space)
    {
        if (space != _space) _preview.ClearPreviewing();
        _space = space;
        foreach (var (name, (slab, _)) in _spaces) slab.Sprite = SlabArt.Slab(name == space ? Coat.Lilac : Coat.Frame, 28, 6);
        _grid.Clear();
        _tiles.Clear();
        var bosses = Unpacker.BossPieces;
        foreach (var ware in AssetLoader.Resource!.AssetMap.Values.OfType<Ware>().Where(ware => ware.Tag == AvatarSpaces.TagOf(space) && AvatarPreviewDisplay.CanShowWare(ware)))
        {
            var (item, isOwned) = (Cosmetics.Data.Cosmetics.Find(item => item.ItemId == ware.ID), Player.Inventory.HasWare(ware));
            // What neither chests nor bosses have cannot be had.
            if (!isOwned && item == null) continue;
            var card = new Card(StillArt.Tile(ware.ID, Skin))
            {
                Rarity = SkinPreview.FindRarity(item?.RarityLabel ?? ""), IsNew = Player.UndiscoveredInventory.HasWare(ware),
                Lock = isOwned ? CombinedText.Empty : bosses.TryGetValue(ware.ID, out var level) ? Phrases.CardLock(level) : CombinedText.Empty,
                Amount = isOwned || item?.CoinValue is not > 0 ? CombinedText.Empty : Numbers.Write(item.CoinValue.Value),
            };
            _tiles.Add((ware, card));
            _grid.Add(ware.ID, card, new WareTouchable(() => Touch(ware)));
        }
        _grid.Arrange(_tiles.OrderBy(tile => Player.Inventory.HasWare(tile.Ware) ? 0 : bosses.ContainsKey(tile.Ware.ID) ? 2 : 1).Select(static tile => tile.Card), atOnce: true);
        Refresh();
    }

    private void Touch(Ware ware)
    {
        var component = ware.GetContent<AvatarComponent>()!;
        (component.Space == AvatarSpaces.Glasses || component.Space == AvatarSpaces.Jewelry ? _glass : _cloth).Play();
        Player.UndiscoveredInventory.RemoveWare(ware);
        if (Player.Inventory.HasWare(ware))
        {
            var isWorn = Player.IsWareEquipped(ware);
            if (!isWorn) Player.EquipWare(ware);
            else if (!AvatarSpaces.Needed.Contains(component.Space)) Player.UnequipWare(ware);
            _preview.UpdateEquipped();
            SaveGame.ScheduleSave();
            if (!isWorn) Play(Expressions.Pleased);
        }
        else _preview.ShowWare(ware);
        Refresh();
    }

    private void Refresh()
    {
        _wanted = null;
        foreach (var (ware, card) in _tiles)
        {
            var component = ware.GetContent<AvatarComponent>()!;
            card.IsOwned = Player.IsWareEquipped(ware);
            card.IsNew = Player.UndiscoveredInventory.HasWare(ware);
            card.IsChosen = _preview.IsPreviewing(component);
            if (card.IsChosen) _wanted = ware;
        }
        foreach (var (space, (_, badge)) in _spaces) badge.Count = Player.UndiscoveredInventory.Wares.Count(ware => ware.Tag == AvatarSpaces.TagOf(space));
        _colors.ShowColorsFor(_preview.Avatar?.GetAvatarComponent(_space));
        ShowPrice();
    }

    private void ShowPrice()
    {
        _get.Node.Active = _wanted != null;
        if (_wanted == null) return;
        var isBoss = Unpacker.BossPieces.TryGetValue(_wanted.ID, out var level);
        (_get.Text, _get.Sign, _get.IsInteractable) = isBoss ? (Phrases.CardLock(level), IconArt.Lock, false) : (Numbers.Write(CoinsFor(_wanted)), TreasureArt.Coin, true);
    }

    private int CoinsFor(Ware ware) => Cosmetics.Data.Cosmetics.Find(item => item.ItemId == ware.ID)?.CoinValue ?? 0;

    private void Get() => _till.Take(async () =>
    {
        if (_wanted is not { } ware) return;
        var price = CoinsFor(ware);
        if (Wallet.GetAmount(WalletConst.CoinID) < price)
        {
            Notice.Show(Content!, Phrases.StyleNeedsCoins, TreasureArt.Coin);
            return;
        }
        if (!(await Purchases.Buy(WalletPaymentData.Coins(price), new RewardItem(RewardItemType.Cosmetic, ware.ID, 1, ""))).IsComplete || IsDestroyed) return;
        Player.UndiscoveredInventory.RemoveWare(ware);
        Player.EquipWare(ware);
        _preview.UpdateEquipped();
        SaveGame.ScheduleSave();
        Play(Expressions.Cheer);
        OpenSpace(_space);
    });

    private void Play(string expression) => _preview.Avatar?.ExpressionManager?.Play(expression, overrideAnimation: true);
}

/// <summary>A tap on a piece.</summary>
sealed class WareTouchable(Action touched) : Widgets.Touchables.MenuTouchable
{
    public override void Touch() => touched();
}
