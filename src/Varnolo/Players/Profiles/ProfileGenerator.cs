using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Profiles;

/// <summary>What belongs to a range of trophies.</summary>
public sealed record LeagueData : LeagueStep
{
    /// <summary>How well a bot plays that stands in for somebody of this step, in percent.</summary>
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; init; }

    /// <summary>What it brings.</summary>
    [JsonProperty("loadoutData")] public LoadoutData? LoadoutData { get; init; }
}

/// <summary>Makes up opponents for who finds nobody online: a name, trophies near the player's, a look, the league's boosts.</summary>
/// <param name="usernames">Names to choose from.</param>
/// <param name="getLeague">The league of a number.</param>
public sealed class ProfileGenerator(IReadOnlyList<string> usernames, Func<int, LeagueData> getLeague, AssetRepository assets)
{
    private const int LastFixedLeague = 12;

    /// <summary>Bodies, of which one is worn.</summary>
    public Stock BodyStock { get; init; } = new("", new());

    /// <summary>More to wear, in the order in which it is put on.</summary>
    public Stock[] Stocks { get; init; } = [];

    /// <summary>How many pieces come from each stock.</summary>
    public Func<int> WaresPerStock { get; init; } = static () => 1;

    public NodeCharacterProfile GenerateCharacterProfile(LeagueData league, AvatarView avatarView, PlayerProfile player)
    {
        var profile = new NodeCharacterProfile();
        var trophies = DrawTrophies(league, player.Trophies);
        var look = DrawLook(player);
        profile.BuildFrom(look, avatarView, CoreU.ChooseOne(usernames, useCoreRandom: true).Trim(), trophies);
        profile.PopulateLoadout(league.LoadoutData?.Boosts ?? [], league.LoadoutData?.Perk, assets);
        return profile;
    }

    private int DrawTrophies(LeagueData league, int ownTrophies)
    {
        var (min, max) = league.League switch
        {
            > LastFixedLeague => ((int)(ownTrophies * 1.2f), ownTrophies * 2),
            > 1 => (getLeague(league.League - 1).MaxTrophies, league.MaxTrophies),
            _ => (0, getLeague(1).MaxTrophies),
        };
        return Random.Range(min, Math.Max(min + 1, max));
    }

    private Look DrawLook(PlayerProfile player)
    {
        var look = new Look();
        look.Inventory.AddInventory(player.DefaultInventory);
        var gender = CoreU.ChooseOne([Gender.Male, Gender.Female], useCoreRandom: true);
        if (BodyStock.Inventory.Wares.Where(ware => GenderOf(ware) == gender).GetRandom(useCoreRandom: true) is { } body) look.Equip(body);
        foreach (var stock in Stocks)
        {
            var fitting = stock.Inventory.Wares.Concat(stock.GetStockableWares(player.Inventory)).Where(ware => GenderOf(ware) is Gender.Neutral || GenderOf(ware) == gender);
            var wares = fitting.GetRandom(WaresPerStock(), repeat: false);
            wares.Shuffle(useCoreRandom: true);
            foreach (var ware in wares) look.Equip(ware);
        }
        return look;

        static Gender? GenderOf(Ware ware) => ware.GetContent<AvatarComponentPurchasable>()?.Gender;
    }
}
