using Varnolo.Art.Avatars;
using Varnolo.Core.Utilities;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Profiles;

// The player's avatar.
public sealed partial class PlayerProfile
{
    /// <summary>The migration tag for players who have chosen a face.</summary>
    public const string HasFaceTag = "avatarSetup";

    private readonly Dictionary<Look, EditableLook> _editableLooks = [];
    private AvatarView _avatarView;

    public List<Look> Looks { get; set; } = [];
    public Look DefaultLook { get; private set; } = new();

    /// <summary>Whether the player has chosen a face. Also true if they have changed their look without ever being asked for a face.</summary>
    public bool HasFace => HasMigrationTag(HasFaceTag) || !Outfit.Equals(Cast.You.Outfit);

    /// <summary>Replaces the current look completely.</summary>
    public void WearNew(Look look)
    {
        look.Inventory.Tag = WareInventory.EquippedTag;
        if (Looks.CanHaveIndex(LookIndex)) Looks[LookIndex] = look;
        else Looks.Add(look);
        // Avatars change their clothes when they notice a new ID.
        LookId = Guid.NewGuid().ToString();
    }

    /// <summary>The look that the player is wearing. Changes to this object change the look.</summary>
    public override Look? CurrentLook => Looks.CanHaveIndex(LookIndex) ? GetEditableLook(Looks[LookIndex]) : null;

    public override Outfit Outfit => CurrentLook?.ToOutfit() is { Pieces.Count: > 0 } outfit ? outfit : Cast.You.Outfit;

    public override AvatarView GetAvatarView() => _avatarView.At(ChallengeLevel);

    /// <summary>Returns a copy of the current look, completed with the default wares.</summary>
    public Look GetMergedLook()
    {
        var look = CurrentLook?.Copy() ?? new();
        look.FillInDefaultWares(DefaultInventory);
        return look;
    }

    /// <summary>Returns the same object every time, so that the caller can compare it.</summary>
    private EditableLook GetEditableLook(Look look)
    {
        if (_editableLooks.TryGetValue(look, out var existing)) return existing;
        var editable = new EditableLook(look, DefaultInventory);
        _editableLooks.Add(look, editable);
        return editable;
    }
}
