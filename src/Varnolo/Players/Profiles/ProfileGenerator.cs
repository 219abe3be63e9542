using Newtonsoft.Json;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;

namespace Varnolo.Players.Profiles;

/// <summary>What belongs to a range of trophies.</summary>
public sealed record LeagueData : LeagueStep
{
    /// <summary>What the player gets once, for coming so far.</summary>
    [JsonProperty("rankUpGems")] public int RankUpGems { get; init; }

    /// <summary>A chest's name, where a league begins.</summary>
    [JsonProperty("rankUpChest")] public string? RankUpChest { get; init; }

    /// <summary>How well a bot plays that stands in for somebody of this step, in percent.</summary>
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; init; }

    /// <summary>Its style, and how many moves it looks ahead. `bench -- duels` measures what comes of all this.</summary>
    [JsonProperty("botProfile")] public string? BotProfile { get; init; }
    [JsonProperty("botSearchDepth")] public int BotSearchDepth { get; init; } = 1;

    /// <summary>What it brings.</summary>
    [JsonProperty("loadoutData")] public LoadoutData? LoadoutData { get; init; }
}

/// <summary>Makes up opponents for who finds nobody online: a name, trophies near the player's, a look, the league's boosts.</summary>
/// <param name="usernames">Names to choose from.</param>
/// <param name="getLeague">The league of a number.</param>
public sealed class ProfileGenerator(IReadOnlyList<string> usernames, Func<int, LeagueData> getLeague, AssetRepository assets)
{
    private const int LastFixedLeague = 12;

    public NodeCharacterProfile GenerateCharacterProfile(LeagueData league, AvatarView avatarView, PlayerProfile player)
    {
        var profile = new NodeCharacterProfile();
        var trophies = DrawTrophies(league, player.Trophies);
        var name = CoreU.ChooseOne(usernames, useCoreRandom: true).Trim();
        profile.BuildFrom(MakeLook(name), avatarView, name, trophies);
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

    /// <summary>What somebody of this name looks like, wherever they appear.</summary>
    public Look MakeLook(string name) => Look.Of(Faces.OutfitOfPerson(name), assets);
}
