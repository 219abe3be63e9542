using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Players.Powerups;

/// <summary>Anything a player can do on the board.</summary>
public abstract class PlayerAction : StageletServiceReceiver;

/// <summary>A boost, which costs stones from the player's store, or a perk, which players can own only once.</summary>
public class Powerup(string id) : PlayerAction, Ware.Content, Prize.MultiWareProviderAvailability, Prize.ContextProvider<Color>
{
    public const string PerkTag = "Perk";

    /// <summary>The tag for boosts. Perks have another one, although they are powerups too.</summary>
    public const string BoostTag = "Powerup";

    public string ID { get; } = id;

    /// <summary>The inventory item that counts how many of the powerup a player has.</summary>
    public Ware Ware { get; internal set; } = null!;

    /// <summary><see cref="BoostTag"/> or <see cref="PerkTag"/>.</summary>
    public string Tag { get; init; } = BoostTag;
    public string PowerupName { get; init; } = "";
    public string PowerupDescription { get; init; } = "";
    public Sprite? Image { get; init; }
    public Color Color { get; init; } = Color.White;

    // Temporary changes to the cost and the images. Their Pass methods apply these changes to a value.
    public Affect<float>.Set CostAffectSet { get; } = new();
    public Affect<Sprite>.Set PowerupIconAffectSet { get; } = new();
    public Affect<Sprite>.Set CostIconAffectSet { get; } = new();

    public bool IsBoost => GetTag() == BoostTag;
    public bool IsPerk => GetTag() == PerkTag;
    public float RankPoints => Data.RankPoints;

    private PowerUpData Data => PowerUpsConfig.Instance.GetPowerUpData(ID);

    /// <summary>Whether both have the same ID. Returns false if there is no powerup.</summary>
    public static bool Equals(Powerup? a, Powerup? b) => a != null && b != null && a.ID == b.ID;

    public virtual string GetTag() => Tag;

    public Sprite? GetInGameImage() => PowerupIconAffectSet.Pass(Image);

    /// <summary>Returns the price in stones, which is never negative.</summary>
    public int GetCost() => Math.Max(0, (int)CostAffectSet.Pass(Data.Cost));

    /// <param name="storeCount">The number of stones in the player's store.</param>
    public bool IsAffordable(int storeCount) => storeCount >= GetCost();

    public virtual bool IsAvailable(PlayerProfile player, MultiWare multiWare) => player.ChallengeLevel >= Data.MinLevel;

    public virtual bool HasContext(string key) => key == Prize.ColorContext;

    /// <summary>Returns the colour, which is the only detail that a powerup provides.</summary>
    public virtual Color GetContext(string key) => Color;

    public override string ToString() => ID;
}
