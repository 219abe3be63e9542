using Stagix;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Profiles;

namespace Varnolo.Avatars;

/// <summary>A place for one avatar. It builds whom it is told, and shows nothing: windows all over the game look at it.</summary>
public sealed class PlayerAvatar(PlayerAvatarSet set) : Stagelet
{
    /// <summary>What is put on before everything else, since the rest holds on to it.</summary>
    private static readonly string[] BuildPriority = [AvatarSpaces.Body];

    private Stagemold? _defaultAvatar;

    public PlayerAvatarSet PlayerAvatarSet => set;
    public Profile? CurrentProfile { get; private set; }

    /// <summary>The profile's look id when it was built.</summary>
    public string CurrentLook { get; private set; } = "";

    public AvatarControl? AvatarControl { get; private set; }

    /// <summary>The slot is the first of those that are shown.</summary>
    public bool IsShowing => set.ShowingMainPlayerAvatar == this;

    public bool IsShowingOnly => set.ShowingOnePlayerAvatar == this;

    public void Init(Stagemold defaultAvatar) => _defaultAvatar = defaultAvatar;

    public bool HasAvatar() => CurrentProfile != null;

    public bool HasAvatar(Profile profile) => CurrentProfile == profile;

    public bool HasAvatarLook(Profile profile) => CurrentProfile == profile && profile.LookId == CurrentLook;

    /// <summary>Shows somebody. The player's own avatar is kept for later, anybody else's goes.</summary>
    public void SetAvatar(Profile profile)
    {
        if (HasAvatarLook(profile)) return;
        if (CurrentProfile is { IsLocalPlayer: true } && profile != CurrentProfile) StorePlayerAvatar();
        if (CurrentProfile != null && CurrentProfile != profile) DestroyAvatar();
        if (AvatarControl == null)
        {
            if (profile.IsLocalPlayer) RetrievePlayerAvatar();
            if (AvatarControl == null) ConstructFromAvatarView(profile);
        }
        SetCurrentProfile(profile);
        BuildAvatar();
    }

    /// <summary>Dresses the avatar as its profile says. What is on already stays.</summary>
    public void BuildAvatar()
    {
        if (CurrentProfile == null || AvatarControl is not { } avatar) return;
        var look = CurrentProfile.CurrentLook;
        // Who has no clothes of their own was dressed by name, and keeps those colours.
        if (look is not { } worn || worn.GetAvatarComponents().Count == 0) return;
        avatar.TraitProvider = look;
        foreach (var invalid in look.GetInvalidComponents([.. avatar.AvatarComponentStagemolds])) avatar.RemoveComponentStagemold(invalid);
        avatar.SetAvatarComponents(look.GetAvatarComponents().OrderByDescending(static component => Array.IndexOf(BuildPriority, component.Space)));
    }

    /// <summary>Two slots exchange whom they show.</summary>
    public void SwitchAvatarViewWith(PlayerAvatar other)
    {
        (AvatarControl, other.AvatarControl) = (other.AvatarControl, AvatarControl);
        AvatarControl?.Node.SetParent(Node, keepWorldPlace: false);
        other.AvatarControl?.Node.SetParent(other.Node, keepWorldPlace: false);
        var own = CurrentProfile;
        var others = other.CurrentProfile;
        SetCurrentProfile(others);
        other.SetCurrentProfile(own);
    }

    public void StorePlayerAvatar()
    {
        if (set.PlayerHolder == this) return;
        if (set.PlayerHolder.HasAvatar()) throw new InvalidOperationException("Player avatar holder contains something its not supposed to.");
        SwitchAvatarViewWith(set.PlayerHolder);
    }

    public void RetrievePlayerAvatar()
    {
        if (set.PlayerHolder.CurrentProfile is { IsLocalPlayer: true }) SwitchAvatarViewWith(set.PlayerHolder);
        set.PlayerHolder.ClearAvatar();
    }

    public void ConstructFromAvatarView(Profile profile)
    {
        var template = (set.Assets is { } assets ? profile.GetAvatarView().FindAvatarControl(assets) : null) ?? _defaultAvatar ?? AvatarRig.Mold;
        var node = template.Instantiate();
        BlendEnd.Normal.Apply(node);
        Node.Add(node);
        RigStagelet.CreateAll(node);
        AvatarControl = node.Get<AvatarControl>();
        if (AvatarControl is not { AvatarComponentStagemolds.Count: 0 } avatar) return;
        // Who has only a name wears what the name decides.
        var outfit = profile.Outfit;
        avatar.TraitProvider = outfit;
        avatar.SetAvatarComponents(outfit.Pieces.Select(static piece => AvatarPieces.All[piece]));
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

    /// <summary>Shows something on the avatar's face; nothing where there is none.</summary>
    public void Play(string expression, bool overrideAnimation = false) => AvatarControl?.ExpressionManager?.Play(expression, overrideAnimation);

    protected override void OnEnable() => BuildAvatar();

    private void SetCurrentProfile(Profile? profile)
    {
        CurrentProfile = profile;
        CurrentLook = profile?.LookId ?? "";
    }
}
