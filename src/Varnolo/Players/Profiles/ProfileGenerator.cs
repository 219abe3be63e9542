using Newtonsoft.Json;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;

namespace Varnolo.Players.Profiles;

/// <summary>A step within a league, with its rewards and its bots.</summary>
public sealed record LeagueData : LeagueStep
{
    /// <summary>How many gems the player gets when they first reach the step.</summary>
    [JsonProperty("rankUpGems")] public int RankUpGems { get; init; }

    /// <summary>The name of the chest that the player gets. Only set for the first step of a league.</summary>
    [JsonProperty("rankUpChest")] public string? RankUpChest { get; init; }

    /// <summary>The minimum and maximum skill, in percent, of bots that stand in for players of this step.</summary>
    [JsonProperty("minBotDifficulty")] public float MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public float MaxBotDifficulty { get; init; }

    /// <summary>The bot's style of play, and how many moves it looks ahead. `bench -- duels` measures the effect of these values.</summary>
    [JsonProperty("botProfile")] public string? BotProfile { get; init; }
    [JsonProperty("botSearchDepth")] public int BotSearchDepth { get; init; } = 1;

    /// <summary>The bot's boosts and perk.</summary>
    [JsonProperty("loadoutData")] public LoadoutData? LoadoutData { get; init; }
}

/// <summary>
/// Creates bots for players who can't find an opponent online. A bot has a name, a look, the boosts of the player's
/// league step, and a number of trophies from that step. On the highest steps, it has more trophies than the player.
/// </summary>
/// <param name="usernames">The names to choose from.</param>
/// <param name="getStep">Returns the league step with the given number.</param>
public sealed class ProfileGenerator(IReadOnlyList<string> usernames, Func<int, LeagueData> getStep, AssetRepository assets)
{
    /// <summary>The last step on which the bots' trophies don't depend on the player's.</summary>
    private const int LastFixedStep = 12;

    /// <summary>How many times as many trophies as the player bots have on higher steps.</summary>
    private const float MinTrophyRatio = 1.2f;
    private const int MaxTrophyRatio = 2;

    public NodeCharacterProfile GenerateCharacterProfile(LeagueData step, AvatarView avatarView, PlayerProfile player)
    {
        var profile = new NodeCharacterProfile();
        var trophies = DrawTrophies(step, player.Trophies);
        var name = CoreU.ChooseOne(usernames, useCoreRandom: true).Trim();
        profile.BuildFrom(MakeLook(name), avatarView, name, trophies);
        profile.PopulateLoadout(step.LoadoutData?.Boosts ?? [], step.LoadoutData?.Perk, assets);
        return profile;
    }

    private int DrawTrophies(LeagueData step, int playerTrophies)
    {
        var (min, max) = FindTrophyRange(step, playerTrophies);
        return Random.Range(min, Math.Max(min + 1, max));
    }

    /// <summary>Returns the range for the bot's trophies. The maximum isn't included.</summary>
    private (int Min, int Max) FindTrophyRange(LeagueData step, int playerTrophies)
    {
        if (step.Number > LastFixedStep) return ((int)(playerTrophies * MinTrophyRatio), playerTrophies * MaxTrophyRatio);
        if (step.Number > 1) return (getStep(step.Number - 1).MaxTrophies, step.MaxTrophies);
        return (0, getStep(1).MaxTrophies);
    }

    /// <summary>Returns the look for a name. The same name always gets the same look.</summary>
    public Look MakeLook(string name) => Look.Of(Faces.OutfitOfPerson(name), assets);
}
