using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Economy.Offers;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>One variant of the race for stars. A running tournament keeps it in the save under these names.</summary>
public sealed record StarTournamentOfferData : ILiveEventVariantData
{
    [JsonProperty("variantID")] public string VariantID { get; init; } = "";
    [JsonProperty("priority")] public int Priority { get; init; }
    [JsonProperty("minLevel")] public int MinLevel { get; init; }
    [JsonProperty("maxLevel")] public int MaxLevel { get; init; }
    [JsonProperty("fulfillLimit")] public int FulfillLimit { get; init; }
    [JsonProperty("starTournamentViewData")] public StarTournamentViewData StarTournamentViewData { get; init; } = new();

    /// <summary>Whoever has fewer gets nothing.</summary>
    [JsonProperty("starsToEnter")] public int StarsToEnter { get; init; }

    /// <summary>What a player is taken to collect who usually collects less.</summary>
    [JsonProperty("defaultScore")] public int DefaultScore { get; init; }
    [JsonProperty("bots")] public BotDataPoint[] Bots { get; init; } = [];

    /// <summary>The first that holds a place pays it.</summary>
    [JsonProperty("leaderboardRewards")] public LeaderboardRewardData[] LeaderboardRewards { get; init; } = [];

    public LeaderboardRewardData? GetReward(int position) =>
        Array.Find(LeaderboardRewards, reward => reward.MinPositionInclusive <= position && position <= reward.MaxPositionInclusive);
}

/// <summary>Ids of phrases, or texts from afar; an "&amp;" in the subtitle stands for the stars to enter.</summary>
public sealed record StarTournamentViewData : ILiveEventTitleDisplayData
{
    [JsonProperty("title")] public string Title { get; init; } = "tournament.title";
    [JsonProperty("subTitle")] public string SubTitle { get; init; } = "tournament.rule";
    [JsonProperty("startPanelBody")] public string StartPanelBody { get; init; } = "";
    [JsonProperty("startPanelButtonText")] public string StartPanelButtonText { get; init; } = "event.join";
    [JsonProperty("timeLeftText")] public string TimeLeftText { get; init; } = "";
    [JsonProperty("leaderBoardButtonText")] public string LeaderBoardButtonText { get; init; } = "button.play";
    [JsonProperty("rewardPanelButtonText")] public string RewardPanelButtonText { get; init; } = "";
    [JsonProperty("rewardPanelHeading")] public string RewardPanelHeading { get; init; } = "";
    [JsonProperty("rewardPanelSubTitle")] public string RewardPanelSubTitle { get; init; } = "";
    [JsonProperty("offerBackGroundColor")] public string OfferBackGroundColor { get; init; } = "";
}

/// <summary>Some opponents of one strength.</summary>
/// <param name="Coefficient">What they collect, as a share of what the player usually does.</param>
public sealed record BotDataPoint([property: JsonProperty("Coefficient")] float Coefficient, [property: JsonProperty("NumberOfBots")] int NumberOfBots);

public sealed record LeaderboardRewardData
{
    [JsonProperty("minPositionInclusive")] public int MinPositionInclusive { get; init; }
    [JsonProperty("maxPositionInclusive")] public int MaxPositionInclusive { get; init; }

    /// <summary>Empty for none.</summary>
    [JsonProperty("chestId")] public string ChestId { get; init; } = "";
    [JsonProperty("items")] public StoreBundleItem[] Items { get; init; } = [];
}

public sealed class StarTournamentCollectionConfigData
{
    public List<StarTournamentOfferData> StarTournamentOffers { get; init; } = [];

    /// <summary>So long before its end a tournament ends soon.</summary>
    public int EndingSoonTimeHours { get; init; }

    /// <summary>Who stays away for so long is warned if that costs him a place.</summary>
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
