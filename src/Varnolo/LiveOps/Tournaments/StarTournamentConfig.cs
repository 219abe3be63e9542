using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Economy.Offers;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>A variant of the star tournament. Saved tournaments contain these property names.</summary>
public sealed record StarTournamentOfferData : ILiveEventVariantData
{
    [JsonProperty("variantID")] public string VariantID { get; init; } = "";
    [JsonProperty("priority")] public int Priority { get; init; }
    [JsonProperty("minLevel")] public int MinLevel { get; init; }
    [JsonProperty("maxLevel")] public int MaxLevel { get; init; }
    [JsonProperty("fulfillLimit")] public int FulfillLimit { get; init; }
    [JsonProperty("starTournamentViewData")] public StarTournamentViewData StarTournamentViewData { get; init; } = new();

    /// <summary>The number of stars that players need to win anything.</summary>
    [JsonProperty("starsToEnter")] public int StarsToEnter { get; init; }

    /// <summary>The number of stars that the player is assumed to collect, unless their average is higher.</summary>
    [JsonProperty("defaultScore")] public int DefaultScore { get; init; }
    [JsonProperty("bots")] public BotDataPoint[] Bots { get; init; } = [];

    /// <summary>The rewards by position. If several entries cover a position, the first one applies.</summary>
    [JsonProperty("leaderboardRewards")] public LeaderboardRewardData[] LeaderboardRewards { get; init; } = [];

    public LeaderboardRewardData? GetReward(int position) =>
        Array.Find(LeaderboardRewards, reward => reward.MinPositionInclusive <= position && position <= reward.MaxPositionInclusive);
}

/// <summary>
/// The tournament's texts: ids of phrases, or literal texts from a remote table. In the subtitle, "&amp;" stands for the number of stars needed to enter.
/// </summary>
public sealed record StarTournamentViewData : ILiveEventTitleDisplayData
{
    [JsonProperty("title")] public string Title { get; init; } = "tournament.title";
    [JsonProperty("subTitle")] public string SubTitle { get; init; } = "tournament.rule";
    [JsonProperty("startPanelBody")] public string StartPanelBody { get; init; } = "";
    [JsonProperty("startPanelButtonText")] public string StartPanelButtonText { get; init; } = "event.join";
    [JsonProperty("timeLeftText")] public string TimeLeftText { get; init; } = "";
    [JsonProperty("leaderBoardButtonText")] public string LeaderBoardButtonText { get; init; } = "button.got-it";
    [JsonProperty("rewardPanelButtonText")] public string RewardPanelButtonText { get; init; } = "";
    [JsonProperty("rewardPanelHeading")] public string RewardPanelHeading { get; init; } = "";
    [JsonProperty("rewardPanelSubTitle")] public string RewardPanelSubTitle { get; init; } = "";
    [JsonProperty("offerBackGroundColor")] public string OfferBackGroundColor { get; init; } = "";
}

/// <summary>A group of opponents of the same strength.</summary>
/// <param name="Coefficient">The number of stars they collect, relative to the player's average.</param>
public sealed record BotDataPoint([property: JsonProperty("Coefficient")] float Coefficient, [property: JsonProperty("NumberOfBots")] int NumberOfBots);

public sealed record LeaderboardRewardData
{
    [JsonProperty("minPositionInclusive")] public int MinPositionInclusive { get; init; }
    [JsonProperty("maxPositionInclusive")] public int MaxPositionInclusive { get; init; }

    /// <summary>Empty if there is no chest.</summary>
    [JsonProperty("chestId")] public string ChestId { get; init; } = "";
    [JsonProperty("items")] public StoreBundleItem[] Items { get; init; } = [];
}

public sealed class StarTournamentCollectionConfigData
{
    public List<StarTournamentOfferData> StarTournamentOffers { get; init; } = [];

    /// <summary>How long before its end a tournament counts as ending soon.</summary>
    public int EndingSoonTimeHours { get; init; }

    /// <summary>Players are warned if staying away for this long would cost them a place.</summary>
    public int InactivePlayerHours { get; init; }
}

public interface IStarTournamentConfigProvider : IRemoteConfigDataProvider<StarTournamentCollectionConfigData>, ILiveEventConfigProvider
{
    bool GetStarTournamentOfferData(string? variantID, out StarTournamentOfferData offer);
    int EndingSoonTime => Data.EndingSoonTimeHours;
    int PlayerInactiveTime => Data.InactivePlayerHours;
}

internal sealed class StarTournamentConfigProvider
    : VariantConfig<StarTournamentConfigProvider, StarTournamentCollectionConfigData, StarTournamentOfferData>, IStarTournamentConfigProvider
{
    private StarTournamentConfigProvider() { }

    protected override string DataPath => "Data/StarTournament";
    protected override string RemoteConfigPath => "starTournament";
    protected override IReadOnlyList<StarTournamentOfferData> Variants => Data.StarTournamentOffers;

    public bool GetStarTournamentOfferData(string? variantID, out StarTournamentOfferData offer) => TryGetVariant(variantID, out offer);
}
