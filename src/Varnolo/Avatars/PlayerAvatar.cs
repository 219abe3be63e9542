using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>A slot that holds one avatar. It creates the avatar, and <see cref="AvatarFigure"/> draws it.</summary>
public sealed class PlayerAvatar(PlayerAvatarSet set) : Stagelet
{
    private Stagemold? _defaultAvatar;

    public PlayerAvatarSet PlayerAvatarSet => set;
    public Profile? CurrentProfile { get; private set; }

    /// <summary>The profile's look id when the avatar was dressed.</summary>
    public string CurrentLook { get; private set; } = "";

    public AvatarControl? AvatarControl { get; private set; }

    public bool HasAvatar() => CurrentProfile != null;

    public bool HasAvatar(Profile profile) => CurrentProfile == profile;

    public bool HasAvatarLook(Profile profile) => CurrentProfile == profile && profile.LookId == CurrentLook;

    /// <summary>Sets the template for profiles that don't have their own.</summary>
    public void Init(Stagemold defaultAvatar) => _defaultAvatar = defaultAvatar;

    /// <summary>Shows this profile's avatar in the slot. If the slot held the local player's avatar, that's kept for later. Any other is destroyed.</summary>
    public void SetAvatar(Profile profile)
    {
        if (HasAvatarLook(profile)) return;
        if (HasAvatar() && !HasAvatar(profile)) StoreOrDestroyAvatar();
        if (AvatarControl == null && profile.IsLocalPlayer) RetrievePlayerAvatar();
        if (AvatarControl == null) ConstructFromAvatarView(profile);
        SetCurrentProfile(profile);
        BuildAvatar();
    }

    /// <summary>Moves the local player's avatar from this slot to the holder.</summary>
    public void StorePlayerAvatar()
    {
        if (set.PlayerHolder == this) return;
        if (set.PlayerHolder.HasAvatar()) throw new InvalidOperationException("Player avatar holder contains something its not supposed to.");
        SwitchAvatarViewWith(set.PlayerHolder);
    }

    /// <summary>Moves the local player's avatar from the holder to this slot, if it's there. It replaces an avatar in this slot, which is destroyed.</summary>
    public void RetrievePlayerAvatar()
    {
        if (set.PlayerHolder.CurrentProfile is { IsLocalPlayer: true }) SwitchAvatarViewWith(set.PlayerHolder);
        set.PlayerHolder.ClearAvatar();
    }

    /// <summary>Creates an avatar from the profile's template, or from the default one.</summary>
    public void ConstructFromAvatarView(Profile profile)
    {
        var ownTemplate = set.Assets is { } assets ? profile.GetAvatarView().FindAvatarControl(assets) : null;
        var template = ownTemplate ?? _defaultAvatar ?? AvatarRig.Mold;
        var node = template.Instantiate();
        // Put it in the middle of the slot, upright and at full size, wherever the template was.
        BlendEnd.Normal.Apply(node);
        Node.Add(node);
        // The rig only initialises itself in slots that are on the stage.
        RigStagelet.CreateAll(node);
        AvatarControl = node.Get<AvatarControl>();
        if (AvatarControl is { Templates.Count: 0 } avatar) PutOn(profile.Outfit, avatar);
    }

    /// <summary>Dresses the avatar as specified in its profile. Only replaces the pieces that differ.</summary>
    public void BuildAvatar()
    {
        if (CurrentProfile == null || AvatarControl is not { } avatar) return;
        var look = CurrentProfile.CurrentLook;
        var pieces = look?.GetAvatarComponents() ?? [];
        // If the profile has no clothes, the avatar keeps the outfit and colours generated from the name.
        if (pieces.Count == 0) return;
        avatar.TraitProvider = look;
        foreach (var template in avatar.Templates.Except(pieces).ToArray()) avatar.RemoveComponent(template);
        // Start with the body, because all other pieces are attached to it.
        avatar.SetAvatarComponents(pieces.OrderByDescending(static piece => piece.Space == AvatarSpaces.Body));
    }

    /// <summary>Swaps the avatars of two slots.</summary>
    public void SwitchAvatarViewWith(PlayerAvatar other)
    {
        (AvatarControl, other.AvatarControl) = (other.AvatarControl, AvatarControl);
        AvatarControl?.Node.SetParent(Node, keepWorldPlace: false);
        other.AvatarControl?.Node.SetParent(other.Node, keepWorldPlace: false);
        var ownProfile = CurrentProfile;
        var otherProfile = other.CurrentProfile;
        SetCurrentProfile(otherProfile);
        other.SetCurrentProfile(ownProfile);
    }

    public void DestroyAvatar()
    {
        AvatarControl?.Node.DestroyNow();
        AvatarControl = null;
    }

    public void ClearAvatar()
    {
        DestroyAvatar();
        SetCurrentProfile(null);
    }

    /// <summary>Plays an expression on the avatar's face. Does nothing if the slot is empty.</summary>
    public void Play(string expression, bool overrideAnimation = false) => AvatarControl?.ExpressionManager?.Play(expression, overrideAnimation);

    protected override void OnEnable() => BuildAvatar();

    // The local player's avatar is never destroyed to make room for someone else. It waits in the holder, which is a slot of its own.
    private void StoreOrDestroyAvatar()
    {
        if (CurrentProfile is { IsLocalPlayer: true }) StorePlayerAvatar();
        else DestroyAvatar();
    }

    /// <summary>Puts on the outfit that was generated from a profile's name.</summary>
    private static void PutOn(Outfit outfit, AvatarControl avatar)
    {
        avatar.TraitProvider = outfit;
        avatar.SetAvatarComponents(outfit.Pieces.Select(static piece => AvatarPieces.All[piece]));
    }

    private void SetCurrentProfile(Profile? profile)
    {
        CurrentProfile = profile;
        CurrentLook = profile?.LookId ?? "";
    }
}
