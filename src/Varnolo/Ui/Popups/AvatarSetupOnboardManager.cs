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
/// The popup in which a new player chooses a face with its skin colour and hair. Everything else can be changed in the wardrobe later. The first face is the
/// player's current one, which they keep unless they choose another.
/// </summary>
public sealed partial class AvatarSetupOnboardManager : FreshPopup, ButtonAnimatable.StatusProvider
{
    private readonly Noise _noise = new(UiSounds.Cloth, .04f);

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    /// <summary>The faces to choose from. Each is a button.</summary>
    private GenderAvatarOnboardButton[] _faces = [];
    private ColorPicker _skin = null!, _hair = null!;
    private MainButton _confirm = null!;

    public AvatarSetupOnboardManager() => OnDismiss = Finish;

    public override PopupMenu ViewType => PopupMenu.AvatarSetup;

    /// <summary>The introduction that this popup is a step of, or null.</summary>
    public Onboard? Onboard { get; set; }

    private GenderAvatarOnboardButton Chosen => Array.Find(_faces, static face => face.IsChosen) ?? _faces[0];

    public ButtonAnimatable.Status GetStatus() => _confirm.IsInteractable ? ButtonAnimatable.Status.Normal : ButtonAnimatable.Status.Disabled;

    /// <summary>Called when the player has chosen one of the faces.</summary>
    public void OnFaceSelected()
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
        if (!_confirm.IsInteractable) return;
        _confirm.IsInteractable = false;
        var player = CharacterManager.Player;
        if (!Chosen.Outfit.Equals(player.Outfit)) player.WearNew(Look.Of(Chosen.Outfit, AssetLoader.Resource!));
        Finish();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        _confirm = new(Phrases.SetupConfirm, OnTapConfirm);
        _skin = CreateColors("Skin");
        _hair = CreateColors("Hair");
        // The player's own face, and five very different ones. Their pieces are available to all players.
        _faces =
        [
            new GenderAvatarOnboardButton(CharacterManager.Player.Outfit) { IsChosenInitially = true },
            CreateFace(skin: 0xE2AB7C, hair: 0x7A351F, clothes: 0xFF8F3F, "eyes_lashes", "hair_bob", "clothes_tee"),
            CreateFace(skin: 0x6B4330, hair: 0x241B2A, clothes: 0xFFC53D, "mouth_wide", "hair_curls", "clothes_hoodie"),
            CreateFace(skin: 0xFCE3D0, hair: 0xD86A2B, clothes: 0x4CB5FF, "nose_freckles", "eyes_big", "hair_ponytail", "clothes_shirt"),
            CreateFace(skin: 0xA06843, hair: 0x3F281F, clothes: 0xD8473F, "body_square", "hair_buzz", "clothes_hoodie"),
            CreateFace(skin: 0xD39462, hair: 0x241B2A, clothes: 0xB57BFF, "eyes_almond", "hair_long", "clothes_dungarees"),
        ];
        ShowColors();
        var colorPlace = Rect.Around(0, 0, PopupFrame.ContentWidth, _skin.PreferredSize.Y);
        yield return new PopupFrame(Phrases.SetupTitle)
        {
            Body = [BuildFaces(), _skin.In(colorPlace), _hair.In(colorPlace)],
            Main = _confirm,
            Close = Finish,
        };
    }

    private ColorPicker CreateColors(string trait) => new() { Rows = 2, SwatchSize = 80, Changed = color => OnColorChanged(trait, color) };

    private Stagenode BuildFaces()
    {
        // Two rows with three faces each.
        const int columns = 3;
        var side = _faces[0].PreferredSize.X;
        var step = side + Grid.Gap;
        var faces = new Stagenode("Faces", Rect.Around(0, 0, PopupFrame.ContentWidth, side + step)) { new RtlLayout() };
        for (var i = 0; i < _faces.Length; i++)
        {
            var x = (i % columns - 1) * step;
            var y = i < columns ? step / 2 : -step / 2;
            _faces[i].FaceSelected += OnFaceSelected;
            faces.Add(new Stagenode("Starting face", Rect.Around(x, y, side, side)) { _faces[i] });
        }
        return faces;
    }

    /// <summary>Records that the player has decided on a face, and closes the popup.</summary>
    private void Finish()
    {
        CharacterManager.Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        // From now on, the player can dress their avatar. In older versions, they may have beaten bosses without receiving the bosses' pieces.
        Unpacker.GrantMissedBossCosmetics();
        SaveGame.ScheduleSave();
        Onboard?.CompleteCurrentStep();
        UIService.GoBackPopup();
    }

    private void ShowColors()
    {
        _skin.Show(AvatarColours.Skin.Colors, Chosen.Outfit.GetTraitValue("Skin")?.Color);
        _hair.Show(AvatarColours.Hair.Colors, Chosen.Outfit.GetTraitValue("Hair")?.Color);
    }

    /// <summary>Creates a face with the given colours and pieces. A default piece is used for each type that the pieces don't include, such as "eyes".</summary>
    private static GenderAvatarOnboardButton CreateFace(uint skin, uint hair, uint clothes, params string[] specialPieces)
    {
        string[] defaultPieces = ["body_round", "eyes_round", "nose_round", "mouth_smile"];
        var pieces = defaultPieces.ExceptBy(specialPieces.Select(GetPieceType), GetPieceType).Concat(specialPieces);
        var traits = Cast.You.Outfit.Traits.Select(trait => new TraitValue { Name = trait.Name, Color = GetColor(trait) });
        return new GenderAvatarOnboardButton(new Outfit(pieces, traits));

        static string GetPieceType(string piece) => piece[..piece.IndexOf('_')];

        Color GetColor(TraitValue trait) => trait.Name switch
        {
            "Skin" => Color.Hex(skin),
            "Hair" => Color.Hex(hair),
            "Clothes" => Color.Hex(clothes),
            _ => trait.Color,
        };
    }
}
