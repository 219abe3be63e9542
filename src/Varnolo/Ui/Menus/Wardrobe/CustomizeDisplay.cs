using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Sound;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>
/// The wardrobe: the player's animated avatar, and below it the pieces that it can wear. Tapping a piece that the player owns puts it on. Tapping any other
/// piece only tries it on.
/// </summary>
internal sealed partial class CustomizeDisplay : StageletServiceReceiver
{
    /// <summary>The tag of the wares that are stones.</summary>
    private const string StoneTag = "Ball";

    private const float StageTop = 288, StageHeight = 560, TypesTop = 868, ColorsTop = 972, TilesTop = 1040, TabsHeight = 128;

    private static readonly string[] Spaces =
        [
            AvatarSpaces.Hair, AvatarSpaces.Hats, AvatarSpaces.Clothes, AvatarSpaces.Glasses, AvatarSpaces.Jewelry, AvatarSpaces.FacialHair, AvatarSpaces.Eyes,
            AvatarSpaces.Nose, AvatarSpaces.Mouth, AvatarSpaces.Body,
        ];

    private readonly Noise _cloth = new(UiSounds.Cloth, .06f), _glass = new(UiSounds.Glasses, Noise.SlightVariation);

    /// <summary>Draws the player's avatar.</summary>
    private readonly AvatarFigure _figure = new();

    /// <summary>Changes what the avatar wears while the player is trying on pieces.</summary>
    private readonly AvatarPreviewDisplay _avatarPreview;
    private readonly WardrobeShop _shop = new();
    private readonly Picture _ground = new();
    private readonly Stagenode _typeRow = new("Kinds", Grid.Box(Grid.Margin, TypesTop, 1000, CustomizationTypeDisplay.Side));
    private readonly List<CustomizationTypeDisplay> _types = [];
    private readonly ColorSelectSetDisplay _colors;
    private readonly bool _hasStones;
    private CustomizationTypeDisplay? _openType;
    private Color _shownSkinColour;

    [Injected] private partial IAvatarService AvatarService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial StoreChests StoreChests { get; }
    [Injected] private partial UIService UIService { get; }

    /// <param name="hasStones">Whether the wardrobe also contains stones.</param>
    public CustomizeDisplay(bool hasStones = false)
    {
        _hasStones = hasStones;
        _colors = new() { Look = () => Player.CurrentLook };
        _colors.ColorChanged += OnColorChanged;
        StockDisplay = new(() => Player, ware => _shop.Describe(ware, SkinColour));
        StockDisplay.OnEquip += OnEquip;
        StockDisplay.OnUnequip += OnUnequip;
        StockDisplay.OnPreview += PreviewWare;
        _avatarPreview = new(() => AvatarService?.PlayerAvatarSet?.PlayerAvatar, StockDisplay, _colors);
        _shop.Bought += OnBought;
    }

    public StockDisplay StockDisplay { get; }

    private PlayerProfile Player => CharacterManager.Player;

    private Color SkinColour => Player.CurrentLook?.GetTraitValue("Skin")?.Color ?? AvatarColours.Skin.Colors[1];

    public Stagenode Build()
    {
        var avatar = new Stagenode("Avatar") { _avatarPreview, _figure, new Button(() => Play(Expressions.Poke)) { Springs = false } };
        // The avatar grows with the stage, but more slowly, so that there is room for hats.
        avatar.AnchorMin = new(.5f, 0);
        avatar.AnchorMax = new(.5f, .75f);
        avatar.OffsetMin = new(-290, -74);
        avatar.OffsetMax = new(290, 86);
        var stage = new Stagenode("Stage") { new Mask { Corner = 48 }, new Stagenode("Ground") { _ground }.Fill(), avatar }.Fill();
        if (_hasStones) stage.Add(new Stagenode("Stones") { new BallPreviewDisplay(() => Player, StockDisplay) }.Fill());
        var price = _shop.BuyButton.In(Rect.Around(310, 80, 332, 112));
        price.Anchor = new(.5f, 0);
        return new Stagenode("Wardrobe")
        {
            this,
            _shop,
            new RtlLayout(),
            PagePart.TopRight(
                top: TypesTop - TabsHeight,
                _typeRow,
                _colors.Drops.At(Grid.Margin, ColorsTop),
                StockDisplay.At(0, TilesTop, Canvas.Width, Grid.Bar - TilesTop)),
            PagePart.TopLeft(StageTop, new Stagenode("Preview", Grid.Box(Grid.Margin, StageTop, 1000, StageHeight))
            {
                new ReachesBar(StageTop + StageHeight + Grid.Margin), stage, price,
            }),
        }.Fill();
    }

    /// <summary>Paints the tiles of all pieces in advance, in the player's skin colour.</summary>
    public Stagenode PaintAhead() =>
        PagePart.PaintAhead(AvatarPieces.All.Keys.Select(piece => new Stagenode("Tile", Rect.Around(0, 0, 160, 160))
        {
            new Picture(StaticAvatars.Tile(piece, SkinColour)),
        }));

    /// <summary>Shows the player's avatar and the kind of pieces that was open last. Called when the player opens the wardrobe.</summary>
    public void Open()
    {
        if (_types.Count == 0) BuildTypes();
        AvatarService.TransitionToPlayer();
        _ground.Sprite = AvatarGround.Of(Player.GetAvatarView().Scene);
        _figure.Avatar = _avatarPreview.Avatar;
        Open(_openType ?? _types[0]);
    }

    /// <summary>Called when the player leaves the wardrobe. Takes off the pieces that they have only tried on.</summary>
    public void OnLeavePage()
    {
        if (_types.Count == 0) return;
        _avatarPreview.ClearPreviewing();
        // Players who have changed their look here don't need the popup for choosing a face any more.
        if (Player.HasFace) SkipFacePopup();
        SaveGameManager.SaveGame();
    }

    public void PreviewWare(Ware ware)
    {
        PlaySound(ware);
        GetWarePreviewDisplayOf(ware)?.ShowWare(ware);
        Refresh();
    }

    public WarePreviewDisplay? GetWarePreviewDisplayOf(Ware ware) => Previews.FirstOrDefault(preview => preview.CanShowWare(ware));

    /// <summary>Tells the previews that the tiles now show another kind of ware, for example stones instead of hats.</summary>
    public void ChangeCustomizationTypes()
    {
        foreach (var preview in Previews) preview.ChangeCustomizationType();
    }

    /// <summary>Shows the wares of one kind.</summary>
    internal void Open(CustomizationTypeDisplay type)
    {
        if (type != _openType) _avatarPreview.ClearPreviewing();
        _openType = type;
        _shownSkinColour = SkinColour;
        foreach (var display in _types) display.IsOpen = display == type;
        StockDisplay.ShowStock(type.Stock);
        ChangeCustomizationTypes();
        Refresh();
    }

    protected override void Update() => _figure.Avatar = _avatarPreview.Avatar;

    private IEnumerable<WarePreviewDisplay> Previews => Node.AllBelow<WarePreviewDisplay>(onlyActive: false);

    /// <summary>Builds a button for each part of the body, which shows the pieces for it, and one for the stones.</summary>
    private void BuildTypes()
    {
        new CustomizeToCosmeticShop(StoreChests, UIService).AddTo(StockDisplay);
        foreach (var space in Spaces) _types.Add(new CustomizationTypeDisplay(_shop.FindStock(AvatarSpaces.TagOf(space)), AvatarGround.SignOf(space), this));
        if (_hasStones) _types.Add(new CustomizationTypeDisplay(_shop.FindStock(StoneTag), StoneArt.Glass[0], this));

        const float gap = 9;
        var step = Math.Min(CustomizationTypeDisplay.Side + gap, 1000f / _types.Count);
        var side = step - gap;
        _typeRow.Add(new RtlLayout());
        for (var i = 0; i < _types.Count; i++)
        {
            var x = (i - (_types.Count - 1) / 2f) * step;
            _typeRow.Add(_types[i].Build(Rect.Around(x, 0, side, side)));
        }
    }

    /// <summary>Makes sure that the popup for choosing a face won't appear, and grants what the player would have received there.</summary>
    private void SkipFacePopup()
    {
        if (Player.HasMigrationTag(PlayerProfile.HasFaceTag)) return;
        Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Unpacker.GrantMissedBossCosmetics();
    }

    private void OnEquip(Ware ware)
    {
        PlaySound(ware);
        GetWarePreviewDisplayOf(ware)?.UpdateEquipped(ware);
        SaveGameManager.ScheduleSave();
        StartRoutine(React(Expressions.Pleased));
        Refresh();
    }

    private void OnUnequip(Ware ware)
    {
        PlaySound(ware);
        GetWarePreviewDisplayOf(ware)?.UpdateUnequipped(ware);
        SaveGameManager.ScheduleSave();
        Refresh();
    }

    /// <summary>Puts on the piece that the player has bought. They have looked at it already, so it isn't marked as new.</summary>
    private void OnBought(Ware ware)
    {
        Player.UndiscoveredInventory.RemoveWare(ware);
        Player.EquipWare(ware);
        _avatarPreview.UpdateEquipped(ware);
        SaveGameManager.ScheduleSave();
        StartRoutine(React(Expressions.Cheer));
        Open(_openType!);
    }

    private void OnColorChanged()
    {
        SaveGameManager.ScheduleSave();
        // Rebuild the tiles if the skin colour has changed, because they show it.
        if (SkinColour != _shownSkinColour) Open(_openType!);
    }

    private void PlaySound(Ware ware)
    {
        var isHard = ware.Tag is AvatarSpaces.Glasses or AvatarSpaces.Jewelry || ware.HasContent<Ball>();
        var sound = isHard ? _glass : _cloth;
        sound.Play();
    }

    /// <summary>Updates the tiles, and offers the piece that the player is trying on.</summary>
    private void Refresh()
    {
        StockDisplay.UpdateWares();
        foreach (var display in StockDisplay.WareDisplays)
            display.Card.IsChosen = _avatarPreview.IsPreviewing(display.Ware.GetContent<AvatarComponent>());
        var triedOn = StockDisplay.WareDisplays.LastOrDefault(static display => display.Card.IsChosen);
        _shop.Offer(triedOn?.Ware);
    }

    /// <summary>Animates the avatar's reaction to a new piece after a short delay, because painting both in one frame would take too long.</summary>
    private IEnumerator React(string expression)
    {
        yield return Wait.Seconds(.05f);
        Play(expression);
    }

    private void Play(string expression) => _avatarPreview.Avatar?.ExpressionManager?.Play(expression, overrideAnimation: true);
}
