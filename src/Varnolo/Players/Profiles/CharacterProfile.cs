using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Core.Utilities.Authoring;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Profiles;

public enum CharacterType
{
    /// <summary>The opponent at an ordinary level, or a bot in an online match.</summary>
    Node = 0,

    /// <summary>A boss with a name.</summary>
    Main = 1,
}

/// <summary>A computer opponent, with its own supply of powerups.</summary>
public abstract class CharacterProfile : Profile, Loadout.LoadoutProvider, Loadout.PowerupSource
{
    public const string BotId = "Bot";

    /// <summary>The stone in every opponent's loadout.</summary>
    private const string StoneId = "Pebble";

    /// <summary>How many the opponent has of each powerup, by its ID.</summary>
    private Dictionary<string, Supply> _supplies = [];
    private string _username = "";
    private int _trophies;

    public event Action<Powerup, int>? OnPowerupAmountChanged;

    /// <summary>The level on which the player faces this opponent.</summary>
    public int Level { get; set; }
    public List<Prize> Prizes { get; init; } = [];
    public Loadout Loadout { get; private set; } = new();

    public override string PlayerId => BotId;
    public override string Username => _username;
    public override int Trophies => _trophies;
    public override bool IsLocalPlayer => false;
    public abstract CharacterType CharacterType { get; }

    /// <summary>The opponent's name before translation, or empty if they don't have one.</summary>
    public abstract string ChallengerName { get; }

    /// <param name="boosts">The opponent's boosts. Those with a count of 0 never run out, but the older board doesn't let the opponent use them.</param>
    public void PopulateLoadout(IReadOnlyCollection<BoostData> boosts, string? perk, AssetRepository assets)
    {
        // The tables of levels and leagues use different IDs for boosts.
        boosts = [.. boosts.Select(static boost => boost with { Id = BoostKind.Find(boost.Id)?.PowerupId ?? boost.Id })];
        Loadout = new(boosts.Select(static boost => boost.Id), StoneId, perk ?? "", assets) { Source = this };
        _supplies = [];
        foreach (var boost in boosts) _supplies.TryAdd(boost.Id, new Supply(boost.Count, IsUnlimited: boost.Count <= 0));
        if (!string.IsNullOrEmpty(perk)) _supplies.TryAdd(perk, new Supply(Count: 1, IsUnlimited: false));
    }

    public override Ball[] GetBalls() => [.. Loadout.Balls.OfType<Ball>()];

    public override List<Powerup?> GetPowerups() => Loadout.Boosts;

    public override Loadout.ILoadout GetLoadout() => Loadout;

    public int GetPowerupAmount(Powerup powerup) => _supplies.GetValueOrDefault(powerup.ID).Count;

    public bool HasPowerupAvailable(Powerup powerup) => _supplies.GetValueOrDefault(powerup.ID) is { IsUnlimited: true } or { Count: > 0 };

    public void ConsumePowerup(Powerup powerup)
    {
        if (!HasPowerupAvailable(powerup))
        {
            Log.Error($"Attempting to consume powerup {powerup.ID} with amount of 0");
            return;
        }
        var supply = _supplies[powerup.ID];
        _supplies[powerup.ID] = supply with { Count = supply.Count - 1 };
        OnPowerupAmountChanged?.Invoke(powerup, GetPowerupAmount(powerup));
    }

    private protected void SetName(string username, int trophies)
    {
        _username = username;
        _trophies = trophies;
    }

    /// <param name="Count">How many are left. If the supply is unlimited, this starts at 0 or less and keeps falling.</param>
    private readonly record struct Supply(int Count, bool IsUnlimited);
}

/// <summary>A boss, with a name, a fixed appearance and a line of dialogue.</summary>
public class MainCharacterProfile(string name, string challengerName) : CharacterProfile
{
    /// <summary>The boss's ID in level tables. Players see the <see cref="ChallengerName"/>.</summary>
    public string Name { get; } = name;
    public Automation? Automation { get; init; }
    public Sprite? Image { get; init; }
    public AvatarView Avatar { get; init; }
    public string ChallengeResponse { get; init; } = "";

    public override CharacterType CharacterType => CharacterType.Main;
    public override string ChallengerName { get; } = challengerName;
    public override Look? CurrentLook => null;
    public override Outfit Outfit => Faces.OutfitOf(Name);

    /// <summary>Returns a copy of the boss for one of its levels.</summary>
    public MainCharacterProfile At(int level)
    {
        var boss = (MainCharacterProfile)MemberwiseClone();
        boss.Level = level;
        return boss;
    }

    public override AvatarView GetAvatarView() => Avatar.At(Level);
}

/// <summary>An opponent without a fixed appearance, created for a single level or match.</summary>
public sealed class NodeCharacterProfile : CharacterProfile
{
    private Look? _look;
    private AvatarView _avatarView;

    /// <summary>The character's name if the opponent is one of the game's characters, otherwise empty.</summary>
    public string CharacterId { get; init; } = "";

    public override CharacterType CharacterType => CharacterType.Node;
    public override string ChallengerName => CharacterId;
    public override Look? CurrentLook => _look;

    /// <summary>One of the game's characters wears their own outfit, unless the level defines another.</summary>
    public override Outfit Outfit
    {
        get
        {
            var isDefinedByLevel = _look is { Inventory.Wares.Count: > 0 };
            return CharacterId.Length > 0 && !isDefinedByLevel ? Faces.OutfitOf(CharacterId) : base.Outfit;
        }
    }

    public void BuildFrom(Look look, AvatarView avatarView)
    {
        _look = look;
        _avatarView = avatarView;
    }

    /// <summary>Also gives the opponent a name and trophies, as in an online match.</summary>
    public void BuildFrom(Look look, AvatarView avatarView, string username, int trophies)
    {
        BuildFrom(look, avatarView);
        SetName(username, trophies);
    }

    public override AvatarView GetAvatarView() => _avatarView;

    public override Ball[] GetBalls() => [.. _look?.Inventory.GetItemsFromWares<Ball>() ?? []];
}
