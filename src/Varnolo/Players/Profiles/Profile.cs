using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Profiles;

/// <summary>One side of a match: the player, a computer opponent or a remote one. Profiles are compared by reference.</summary>
public abstract class Profile : Stageasset
{
    /// <summary>Changes whenever the look is replaced, so that avatars notice it.</summary>
    public string LookId { get; set; } = "";

    public abstract string PlayerId { get; }
    public virtual string Username => "";
    public virtual int Trophies => 0;
    public abstract bool IsLocalPlayer { get; }
    public abstract Look? CurrentLook { get; }

    /// <summary>The outfit in which the avatar is painted. Profiles without a look get a face based on their name.</summary>
    public virtual Outfit Outfit => CurrentLook?.ToOutfit() is { Pieces.Count: > 0 } outfit ? outfit : Faces.OutfitOf(Username);

    public abstract Ball[] GetBalls();

    /// <summary>Returns the profile's powerups. Powerups that no longer exist are null.</summary>
    public abstract List<Powerup?> GetPowerups();

    public abstract AvatarView GetAvatarView();
    public abstract Loadout.ILoadout GetLoadout();
}
