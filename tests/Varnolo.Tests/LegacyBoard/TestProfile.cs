/*
 * Identifies a player by the given ID and leaves looks, balls and powerups empty; the ID "me"
 * makes it the local player, so opponents need a different one.
 */
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>A player with nothing but an ID.</summary>
internal sealed class TestProfile(string id) : Profile
{
    public override string PlayerId => id;
    public override bool IsLocalPlayer => id == "me";
    public override Look? CurrentLook => null;
    public override Ball[] GetBalls() => [];
    public override List<Powerup?> GetPowerups() => [];
    public override AvatarView GetAvatarView() => new();
    public override Loadout.ILoadout GetLoadout() => new Loadout();
}
