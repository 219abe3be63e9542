using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Who are you? A face to begin with, its skin and its hair; everything else can wait for the wardrobe.</summary>
public sealed partial class AvatarSetupOnboardManager : View, IView<PopupMenu>, ButtonAnimatable.StatusProvider
{
    private readonly Noise _noise = new(UiSounds.Cloth, .04f);
    private readonly ColorDrops _skin = new(), _hair = new();
    private readonly Stagenode _faces = new("Faces");
    private readonly MainButton _confirm;

    /// <summary>Six people who have little in common. They wear what everybody has.</summary>
    private readonly GenderAvatarOnboardButton[] _genderButtons =
    [
        Face("short", 0xF6D0B1, 0x241B2A, 0x35D0A5, "sweater"), Face("bob", 0xE2AB7C, 0x7A351F, 0xFF8F3F, "tee", "eyes_lashes"),
        Face("curls", 0x6B4330, 0x241B2A, 0xFFC53D, "hoodie", "mouth_wide"),
        Face("ponytail", 0xFCE3D0, 0xD86A2B, 0x4CB5FF, "shirt", "nose_freckles", "eyes_big"),
        Face("buzz", 0xA06843, 0x3F281F, 0xD8473F, "hoodie", "body_square"), Face("long", 0xD39462, 0x241B2A, 0xB57BFF, "dungarees", "eyes_almond"),
    ];

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    public AvatarSetupOnboardManager()
    {
        _confirm = new(Phrases.SetupConfirm, OnTapConfirm) { IsInteractable = false };
        _skin.Changed = color => OnColorChanged("Skin", color);
        _hair.Changed = color => OnColorChanged("Hair", color);
        var side = _genderButtons[0].PreferredSize.X;
        _faces.SizeDelta = new(PopupFrame.Room, 2 * side + Grid.Gap);
        for (var i = 0; i < _genderButtons.Length; i++)
        {
            _genderButtons[i].GenderSelected += OnGenderSelected;
            _faces.Add(new Stagenode("Starting face", Rect.Around((i % 3 - 1) * (side + Grid.Gap), (i < 3 ? 1 : -1) * (side + Grid.Gap) / 2, side, side))
            {
                _genderButtons[i],
            });
        }
        Content = new PopupFrame(Phrases.SetupTitle)
        {
            Body = [_faces, _skin.In(Rect.Around(0, 0, PopupFrame.Room, 64)), _hair.In(Rect.Around(0, 0, PopupFrame.Room, 64))],
            Main = _confirm,
        };
        ShowColors();
    }

    public PopupMenu ViewType => PopupMenu.AvatarSetup;

    /// <summary>An introduction in which this is a step.</summary>
    public Onboard? Onboard { get; set; }

    private GenderAvatarOnboardButton? Chosen => SelectableDisplay.GetSelected<GenderAvatarOnboardButton>(_faces);

    public ButtonAnimatable.Status GetStatus() => _confirm.IsInteractable ? ButtonAnimatable.Status.Normal : ButtonAnimatable.Status.Disabled;

    public void OnGenderSelected()
    {
        _noise.Play();
        _confirm.IsInteractable = true;
        ShowColors();
    }

    /// <summary>A colour alone is a choice, too: of the first face.</summary>
    public void OnColorChanged(string trait, Color color)
    {
        if (Chosen == null) SelectableDisplay.Select(_genderButtons[0], notifySelectables: false);
        Chosen?.Recolour(trait, color);
        _confirm.IsInteractable = true;
        ShowColors();
    }

    public void OnTapConfirm()
    {
        if (GetStatus() == ButtonAnimatable.Status.Disabled || Chosen is not { } chosen) return;
        _confirm.IsInteractable = false;
        var player = CharacterManager.Player;
        player.WearNew(Look.Of(chosen.Look, AssetLoader.Resource!));
        player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Unpacker.GiveMissedPieces();
        SaveGame.ScheduleSave();
        Onboard?.CompleteCurrentStep();
        UIService.GoBackPopup();
    }

    private void ShowColors()
    {
        _skin.Show(AvatarColours.Skin.Colors, Chosen?.Look.GetTraitValue("Skin")?.Color);
        _hair.Show(AvatarColours.Hair.Colors, Chosen?.Look.GetTraitValue("Hair")?.Color);
    }

    private static GenderAvatarOnboardButton Face(string hair, uint skin, uint hairColor, uint clothesColor, string clothes, params string[] others)
    {
        string[] usual = ["body_round", "eyes_round", "nose_round", "mouth_smile"];
        return new(new([
            .. usual.Where(piece => !Array.Exists(others, other => other[..other.IndexOf('_')] == piece[..piece.IndexOf('_')])),
            .. others,
            $"hair_{hair}",
            $"clothes_{clothes}",
        ],
            Cast.You.Outfit.Traits.Select(trait => new TraitValue
            {
                Name = trait.Name,
                Color = trait.Name switch { "Skin" => Color.Hex(skin), "Hair" => Color.Hex(hairColor), "Clothes" => Color.Hex(clothesColor), _ => trait.Color },
            })));
    }
}
