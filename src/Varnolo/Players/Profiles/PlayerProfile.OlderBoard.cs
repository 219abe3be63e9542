using Varnolo.Core.Utilities;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Profiles;

// The powerups that the older board may give to the player at random. Only here, "unlocked" means these.
public sealed partial class PlayerProfile
{
    /// <summary>Returns the unlocked powerups. Those that no longer exist are null.</summary>
    public override List<Powerup?> GetPowerups() => SavedUnlockedPowerUps.ConvertAll(_assets.GetComponent<Powerup>);

    public void UnlockPowerup(Powerup powerup) => SavedUnlockedPowerUps.AddUnique(powerup.ID);

    public void RemoveUnlockedPowerUp(string id) => SavedUnlockedPowerUps.Remove(id);

    /// <summary>Unlocks a powerup, marks it as learnt, and gives the player one.</summary>
    public void FullyUnlockPowerup(string id)
    {
        if (_assets.GetComponent<Powerup>(id) is not { } powerup) return;
        UnlockPowerup(powerup);
        AddTutoredPowerUp(powerup);
        AddMultiWare(powerup.Ware.OfAmount(1));
    }
}
