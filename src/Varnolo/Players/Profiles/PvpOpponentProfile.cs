using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Config;
using Varnolo.Online;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Profiles;

/// <summary>An opponent on another machine, as described by their public card. They can use each of their boosts once per match.</summary>
public sealed class PvpOpponentProfile : Profile, Loadout.LoadoutProvider
{
    private readonly Loadout _loadout;
    private readonly Look _look;
    private readonly AvatarView _avatarView;

    public PvpOpponentProfile(MultiplayerProfile card, string playerId, AvatarView avatarView, WareInventory defaults, AssetRepository assets)
    {
        PlayerId = playerId;
        Username = card.Name ?? "";
        Trophies = card.Trophies;
        _avatarView = avatarView;
        _loadout = new(card.Boosters.Select(static booster => booster.ID), card.Ball ?? "", card.Perk ?? "", assets);
        _loadout.Source = new PvpOpponentPowerupSource(_loadout, card);
        _look = new(
            card.Wares,
            card.Traits.Where(static trait => TraitValue.IsOpaqueColor(trait.HEXColor)).Select(static trait => new TraitData(trait.ID, trait.HEXColor)),
            assets);
        _look.FillInDefaultWares(defaults);
        // Opponents who haven't chosen a face get one based on their name. Otherwise two new players would look the same.
        if (!card.HasFace && _look.ToOutfit().Equals(Cast.You.Outfit)) _look = Look.Of(Faces.OutfitOfPerson(Username), assets);
    }

    public override string PlayerId { get; }
    public override string Username { get; }
    public override int Trophies { get; }
    public override bool IsLocalPlayer => false;
    public override Look? CurrentLook => _look;

    public override Ball[] GetBalls() => [.. _loadout.Balls.OfType<Ball>()];

    public override List<Powerup?> GetPowerups() => [.. _loadout.EquippedBoosts];

    public override AvatarView GetAvatarView() => _avatarView;

    public override Loadout.ILoadout GetLoadout() => _loadout;
}

/// <summary>Allows a remote opponent to use each of their boosts once.</summary>
internal sealed class PvpOpponentPowerupSource(Loadout loadout, MultiplayerProfile card) : Loadout.PowerupSource
{
    private readonly Dictionary<string, int> _counts = loadout.EquippedBoosts
        .Where(boost => HasAny(card, boost))
        .Select(static boost => boost.ID)
        .Distinct()
        .ToDictionary(static id => id, static _ => 1);

    public event Action<Powerup, int>? OnPowerupAmountChanged;

    public int GetPowerupAmount(Powerup powerup) => _counts.GetValueOrDefault(powerup.ID);

    public bool HasPowerupAvailable(Powerup powerup) => GetPowerupAmount(powerup) > 0;

    public void ConsumePowerup(Powerup powerup)
    {
        if (!HasPowerupAvailable(powerup)) return;
        _counts[powerup.ID]--;
        OnPowerupAmountChanged?.Invoke(powerup, GetPowerupAmount(powerup));
    }

    /// <summary>Whether the opponent owns any of the boost, according to their card.</summary>
    private static bool HasAny(MultiplayerProfile card, Powerup boost) => card.Boosters.Any(owned => owned.ID == boost.ID && owned.Amount > 0);
}
