/*
 * Lets a new player pick one of six starting faces and recolour its skin and hair before
 * confirming. Taps on a face or a colour drop only change three fields, the chosen index and two
 * optional colours, and then call Refresh, which redraws the portraits and colour drops from them.
 * The outfit itself is derived from these fields whenever it is needed, so the player's profile
 * stays untouched until they confirm. Confirming puts the outfit on, tags the profile, schedules a
 * save, completes the introduction's step if there is one, and goes back.
 */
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
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Who are you? A face to begin with, its skin and its hair; everything else can wait for the wardrobe.</summary>
public sealed partial class AvatarSetupPopup : View, IView<PopupMenu>
{
    private const float Side = 208;

    /// <summary>Six people who have little in common. They wear what everybody has.</summary>
    private static readonly Outfit[] Looks =
    [
        Face("short", 0xF6D0B1, 0x241B2A, 0x35D0A5, "sweater"), Face("bob", 0xE2AB7C, 0x7A351F, 0xFF8F3F, "tee", "eyes_lashes"), Face("curls", 0x6B4330, 0x241B2A, 0xFFC53D, "hoodie", "mouth_wide"),
        Face("ponytail", 0xFCE3D0, 0xD86A2B, 0x4CB5FF, "shirt", "nose_freckles", "eyes_big"), Face("buzz", 0xA06843, 0x3F281F, 0xD8473F, "hoodie", "body_square"), Face("long", 0xD39462, 0x241B2A, 0xB57BFF, "dungarees", "eyes_almond"),
    ];

    private readonly Noise _noise = new(UiSounds.Cloth, .04f);
    private readonly ColorDrops _skin = new(), _hair = new();
    /// <summary>
    /// Runs parallel to Looks: the picture at an index shows the face at the same index.
    /// </summary>
    private readonly Picture[] _faces = [.. Looks.Select(static _ => new Picture())];
    private readonly MainButton _confirm;
    /// <summary>
    /// Null until the player picks a colour for the chosen face.
    /// </summary>
    private Color? _skinColor, _hairColor;
    /// <summary>
    /// The index in Looks, or -1 while nothing is chosen.
    /// </summary>
    private int _chosen = -1;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    public AvatarSetupPopup()
    {
        _confirm = new(Phrases.SetupConfirm, OnTapConfirm) { IsInteractable = false };
        (_skin.Changed, _hair.Changed) = (color => OnColorChanged(ref _skinColor, color), color => OnColorChanged(ref _hairColor, color));
        var faces = new Stagenode("Faces", Rect.Around(0, 0, PopupFrame.Room, 2 * Side + Grid.Gap));
        for (var i = 0; i < Looks.Length; i++)
        {
            // Each button needs its own copy. Lambdas that captured i would all see its final
            // value, Looks.Length, when tapped.
            var index = i;
            // Three columns around the middle, two rows. For example, index 4 gives column 4 % 3 -
            // 1 = 0 and the lower row.
            faces.Add(new Stagenode("Starting face", Rect.Around((i % 3 - 1) * (Side + Grid.Gap), (i < 3 ? 1 : -1) * (Side + Grid.Gap) / 2, Side, Side)) { _faces[i], new Button(() => Choose(index)) });
        }
        Content = new PopupFrame(Phrases.SetupTitle)
        {
            Body = [faces, _skin.In(Rect.Around(0, 0, PopupFrame.Room, 64)), _hair.In(Rect.Around(0, 0, PopupFrame.Room, 64))],
            Main = _confirm,
        };
        Refresh();
    }

    public PopupMenu ViewType => PopupMenu.AvatarSetup;

    /// <summary>An introduction in which this is a step.</summary>
    public Onboard? Onboard { get; set; }

    private void Choose(int index)
    {
        // Picked colours belong to the previous face, so they are dropped here. Tapping the chosen
        // face again also brings back its own colours.
        _noise.Play();
        (_chosen, _skinColor, _hairColor) = (index, null, null);
        _confirm.IsInteractable = true;
        Refresh();
    }

    /// <summary>A colour alone is a choice, too: of the first face.</summary>
    private void OnColorChanged(ref Color? part, Color color)
    {
        // Turns -1 into 0 but keeps a face that is already chosen, so that Chosen has a valid
        // index in Refresh.
        _chosen = Math.Max(0, _chosen);
        // Writes through to the field that the caller passed, so one method serves both skin and
        // hair.
        part = color;
        _confirm.IsInteractable = true;
        Refresh();
    }

    private void Refresh()
    {
        // Chosen is only evaluated for the matching index, so it isn't reached while the index is
        // -1.
        for (var i = 0; i < Looks.Length; i++) _faces[i].Sprite = StillArt.Portrait(i == _chosen ? Chosen : Looks[i], i == _chosen ? Palette.Sun : Palette.Player, i == _chosen ? Mood.Delighted : Mood.Friendly);
        var shown = _chosen < 0 ? null : Chosen;
        _skin.Show(AvatarColours.Skin.Colors, shown?.GetTraitValue("Skin")?.Color);
        _hair.Show(AvatarColours.Hair.Colors, shown?.GetTraitValue("Hair")?.Color);
    }

    /// <summary>
    /// Throws while the index is -1, so callers check that first.
    /// </summary>
    private Outfit Chosen => Looks[_chosen].With("Skin", _skinColor).With("Hair", _hairColor);

    private void OnTapConfirm()
    {
        if (_chosen < 0) return;
        var player = CharacterManager.Player;
        player.WearNew(Look.Of(Chosen, AssetLoader.Resource!));
        player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Unpacker.GiveMissedPieces();
        // Comes after the outfit, the tag and the missed pieces, so that the save is requested
        // once all of them have changed.
        SaveGame.ScheduleSave();
        Onboard?.CompleteCurrentStep();
        UIService.GoBackPopup();
    }

    private static Outfit Face(string hair, uint skin, uint hairColor, uint clothesColor, string clothes, params string[] others)
    {
        string[] usual = ["body_round", "eyes_round", "nose_round", "mouth_smile"];
        // A usual piece gives way to another with the same prefix before the underscore:
        // "eyes_lashes" replaces "eyes_round", while body, nose and mouth stay. Each piece in
        // others therefore needs an underscore, or the slicing throws.
        return new([.. usual.Where(piece => !Array.Exists(others, other => other[..other.IndexOf('_')] == piece[..piece.IndexOf('_')])), .. others, $"hair_{hair}", $"clothes_{clothes}"],
            Cast.You.Outfit.Traits.Select(trait => new TraitValue { Name = trait.Name, Color = trait.Name switch { "Skin" => Color.Hex(skin), "Hair" => Color.Hex(hairColor), "Clothes" => Color.Hex(clothesColor), _ => trait.Color } }));
    }
}
