using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Profiles;

/// <summary>One side of a match: the player, a computer opponent or a remote one. Two profiles are the same only as objects.</summary>
public abstract class Profile : Stageasset
{
    public string LookId { get; set; } = "";

    public abstract string PlayerId { get; }
    public virtual string Username => "";
    public virtual int Trophies => 0;
    public abstract bool IsLocalPlayer { get; }
    public abstract Look? CurrentLook { get; }

    /// <summary>What somebody is painted in. Who has no look of their own gets the face that their name decides.</summary>
    public virtual Outfit Outfit => CurrentLook?.ToOutfit() is { Pieces.Count: > 0 } outfit ? outfit : Faces.OutfitOf(Username);

    public abstract Ball[] GetBalls();

    /// <summary>A powerup that the game no longer knows leaves an empty entry.</summary>
    public abstract List<Powerup?> GetPowerups();

    public abstract AvatarView GetAvatarView();
    public abstract Loadout.ILoadout GetLoadout();
}
