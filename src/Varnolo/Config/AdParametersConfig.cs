using Newtonsoft.Json;

namespace Varnolo.Config;

/// <summary>Provides the settings for adverts. Its name is spelt with two Is everywhere.</summary>
public interface IIAdParametersConfigProvider : IRemoteConfigDataProvider<AdParametersConfigData>;

/// <summary>When adverts can be shown. Times are in seconds.</summary>
public sealed record AdParametersConfigData
{
    public bool Interstitials { get; init; }

    /// <summary>Interstitials are only shown to players whose next level is at least this one.</summary>
    [JsonProperty("Minimum_level")] public int MinimumLevel { get; init; }

    public int InterstitialCooldown { get; init; }
    public int RewardCooldown { get; init; }
    [JsonProperty("Max_number_per_session")] public int MaxNumberPerSession { get; init; }
    [JsonProperty("Pve_pre_game_interstitials")] public bool PvePreGameInterstitials { get; init; }
    [JsonProperty("Pve_post_game_interstitials")] public bool PvePostGameInterstitials { get; init; }
    [JsonProperty("Pvp_interstitials")] public bool PvpInterstitials { get; init; }
    [JsonProperty("Streak_pre_game_interstitials")] public bool StreakPreGameInterstitials { get; init; }
    [JsonProperty("Streak_post_game_interstitials")] public bool StreakPostGameInterstitials { get; init; }

    /// <summary>How long after the start of the game no interstitials are shown.</summary>
    [JsonProperty("Grace_period")] public int GracePeriod { get; init; }

    /// <summary>Whether interstitials are shown after duels with friends.</summary>
    [JsonProperty("Pwf_interstitials")] public bool PwfInterstitials { get; init; }
}

internal sealed class AdParametersConfigProvider : RemoteConfig<AdParametersConfigProvider, AdParametersConfigData>, IIAdParametersConfigProvider
{
    private AdParametersConfigProvider() { }

    public static AdParametersConfigData AdParameterConfigData => Instance.Data;

    protected override string DataPath => "Data/AdParameters";
    protected override string RemoteConfigPath => "adParameters";
}
