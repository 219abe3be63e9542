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
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>
/// Lets a new player choose a face with its skin colour and hair. Everything else can be changed in the wardrobe later. The first face is the player's current
/// one, which they keep unless they choose another.
/// </summary>
public sealed partial class AvatarSetupOnboardManager : FreshPopup, ButtonAnimatable.StatusProvider
{
    private readonly Noise _noise = new(UiSounds.Cloth, .04f);

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    private GenderAvatarOnboardButton[] _genderButtons = [];
    private ColorPicker _skin = null!, _hair = null!;
    private MainButton _confirm = null!;

    public AvatarSetupOnboardManager() => OnDismiss = Finish;

    public override PopupMenu ViewType => PopupMenu.AvatarSetup;

    /// <summary>The introduction that this popup is a step of, or null.</summary>
    public Onboard? Onboard { get; set; }

    private GenderAvatarOnboardButton Chosen => Array.Find(_genderButtons, static face => face.IsChosen) ?? _genderButtons[0];

    public ButtonAnimatable.Status GetStatus() => _confirm.IsInteractable ? ButtonAnimatable.Status.Normal : ButtonAnimatable.Status.Disabled;

    public void OnGenderSelected()
    {
        _noise.Play();
        ShowColors();
    }

    public void OnColorChanged(string trait, Color color)
    {
        Chosen.Recolour(trait, color);
        ShowColors();
    }

    public void OnTapConfirm()
    {
        if (GetStatus() == ButtonAnimatable.Status.Disabled) return;
        _confirm.IsInteractable = false;
        var player = CharacterManager.Player;
        if (!Chosen.Look.Equals(player.Outfit)) player.WearNew(Look.Of(Chosen.Look, AssetLoader.Resource!));
        Finish();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        _confirm = new(Phrases.SetupConfirm, OnTapConfirm);
        _skin = new() { Changed = color => OnColorChanged("Skin", color) };
        _hair = new() { Changed = color => OnColorChanged("Hair", color) };
        // The player's own face, and five very different ones. Their pieces are available to all players.
        _genderButtons =
        [
            new(CharacterManager.Player.Outfit) { IsChosen = true },
            CreateFace("bob", 0xE2AB7C, 0x7A351F, 0xFF8F3F, "tee", "eyes_lashes"),
            CreateFace("curls", 0x6B4330, 0x241B2A, 0xFFC53D, "hoodie", "mouth_wide"),
            CreateFace("ponytail", 0xFCE3D0, 0xD86A2B, 0x4CB5FF, "shirt", "nose_freckles", "eyes_big"),
            CreateFace("buzz", 0xA06843, 0x3F281F, 0xD8473F, "hoodie", "body_square"),
            CreateFace("long", 0xD39462, 0x241B2A, 0xB57BFF, "dungarees", "eyes_almond"),
        ];
        ShowColors();
        yield return new PopupFrame(Phrases.SetupTitle)
        {
            Body = [BuildFaces(), _skin.In(Rect.Around(0, 0, PopupFrame.ContentWidth, 64)), _hair.In(Rect.Around(0, 0, PopupFrame.ContentWidth, 64))],
            Main = _confirm,
            Close = Finish,
        };
    }

    private Stagenode BuildFaces()
    {
        var side = _genderButtons[0].PreferredSize.X;
        var faces = new Stagenode("Faces", Rect.Around(0, 0, PopupFrame.ContentWidth, 2 * side + Grid.Gap)) { new RtlLayout() };
        for (var i = 0; i < _genderButtons.Length; i++)
        {
            _genderButtons[i].GenderSelected += OnGenderSelected;
            faces.Add(new Stagenode("Starting face", Rect.Around((i % 3 - 1) * (side + Grid.Gap), (i < 3 ? 1 : -1) * (side + Grid.Gap) / 2, side, side))
            {
                _genderButtons[i],
            });
        }
        return faces;
    }

    /// <summary>Records that the player has decided on a face, and closes the popup.</summary>
    private void Finish()
    {
        CharacterManager.Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Unpacker.GrantMissedBossCosmetics();
        SaveGame.ScheduleSave();
        Onboard?.CompleteCurrentStep();
        UIService.GoBackPopup();
    }

    private void ShowColors()
    {
        _skin.Show(AvatarColours.Skin.Colors, Chosen.Look.GetTraitValue("Skin")?.Color);
        _hair.Show(AvatarColours.Hair.Colors, Chosen.Look.GetTraitValue("Hair")?.Color);
    }

    /// <param name="specialPieces">The pieces that replace the default ones of the same type, such as "eyes".</param>
    private static GenderAvatarOnboardButton CreateFace(
        string hair, uint skin, uint hairColor, uint clothesColor, string clothes, params string[] specialPieces)
    {
        string[] defaultPieces = ["body_round", "eyes_round", "nose_round", "mouth_smile"];
        string[] pieces = [.. defaultPieces.ExceptBy(specialPieces.Select(GetPieceType), GetPieceType), .. specialPieces, $"hair_{hair}", $"clothes_{clothes}"];
        var traits = Cast.You.Outfit.Traits.Select(trait => new TraitValue
        {
            Name = trait.Name,
            Color = trait.Name switch { "Skin" => Color.Hex(skin), "Hair" => Color.Hex(hairColor), "Clothes" => Color.Hex(clothesColor), _ => trait.Color },
        });
        return new(new(pieces, traits));

        static string GetPieceType(string piece) => piece[..piece.IndexOf('_')];
    }
}
