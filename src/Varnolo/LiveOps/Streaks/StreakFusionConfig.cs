using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Wallets;

namespace Varnolo.LiveOps.Streaks;

/// <summary>A variant of the event that rewards winning levels in a row.</summary>
public sealed record StreakFusionOfferData : ILiveEventVariantData
{
    public string VariantID { get; init; } = "";
    public int Priority { get; init; }
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }
    public int FulfillLimit { get; init; }
    public StreakFusionViewData StreakFusionViewData { get; init; } = new();
    public List<RewardItem> RewardItems { get; init; } = [];
    public List<string> ChestIds { get; init; } = [];

    /// <summary>The number of consecutive wins needed.</summary>
    public int StreakGoal { get; init; }
}

/// <summary>
/// The invitation's texts. Each is the id of a translated phrase, which can include the number of wins needed, or literal text in which "&amp;" stands for it.
/// </summary>
public sealed record StreakFusionViewData : ILiveEventTitleDisplayData
{
    public string Title { get; init; } = "streak.title";
    public string SubTitle { get; init; } = "";

    // The stored names contain an underscore.
    [JsonProperty("instructionText_1")] public string InstructionText1 { get; init; } = "streak.rule";
    [JsonProperty("instructionText_2")] public string InstructionText2 { get; init; } = "";
    [JsonProperty("instructionText_3")] public string InstructionText3 { get; init; } = "";
    public string ButtonText { get; init; } = "event.join";
    public string TimerText { get; init; } = "";
    public string OfferBackGroundColor { get; init; } = "";
}

public sealed class StreakFusionCollectionConfigData
{
    public List<StreakFusionOfferData> StreakFusionOffers { get; init; } = [];
}

public interface IStreakFusionConfigProvider : IRemoteConfigDataProvider<StreakFusionCollectionConfigData>, ILiveEventConfigProvider
{
    bool GetStreakFusionOfferData(string? variantID, out StreakFusionOfferData offer);
}

internal sealed class StreakFusionConfigProvider
    : VariantConfig<StreakFusionConfigProvider, StreakFusionCollectionConfigData, StreakFusionOfferData>, IStreakFusionConfigProvider
{
    private StreakFusionConfigProvider() { }

    protected override string DataPath => "Data/StreakFusion";
    protected override string RemoteConfigPath => "streakFusion";
    protected override IReadOnlyList<StreakFusionOfferData> Variants => Data.StreakFusionOffers;

    public bool GetStreakFusionOfferData(string? variantID, out StreakFusionOfferData offer) => TryGetVariant(variantID, out offer);
}
