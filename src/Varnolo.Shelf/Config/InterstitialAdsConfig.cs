/*
 * Reads the settings for interstitial adverts from JSON and offers them to the game. The data
 * class holds the values as they were sent, while the config class combines the switch of each
 * placement with the main switch. Code that asks about a placement should therefore use the
 * config's properties, because the data's flags can be true while adverts are off.
 */
using Newtonsoft.Json;

namespace Varnolo.Config;

internal interface IInterstitialAdsConfigProvider : IRemoteConfigDataProvider<InterstitialAdsConfigData>;

/// <summary>Where interstitial adverts can appear. If <see cref="InterstitialsEnabled"/> is false, there are none.</summary>
internal sealed class InterstitialAdsConfigData
{
    [JsonProperty("interstitials")] public bool InterstitialsEnabled { get; set; }
    /// <summary>
    /// The initial value stays if the JSON doesn't contain the key. Properties without one start at
    /// 0 or false.
    /// </summary>
    [JsonProperty("minimum_level")] public int MinimalLevel { get; set; } = 1;
    [JsonProperty("cooldown")] public int Cooldown { get; set; } = 1;
    [JsonProperty("max_number_per_session")] public int MaxNumberPerSession { get; set; }
    [JsonProperty("pve_pre_game_interstitials")] public bool PVEpregameEnabled { get; set; }
    [JsonProperty("pve_post_game_interstitials")] public bool PVEpostgameEnabled { get; set; }
    /// <summary>
    /// Unlike the PVE and streak keys, this key doesn't say when the advert appears.
    /// </summary>
    [JsonProperty("pvp_interstitials")] public bool PVPpostgameEnabled { get; set; }
    [JsonProperty("streak_pre_game_interstitials")] public bool StreakPregameEnabled { get; set; }
    [JsonProperty("streak_post_game_interstitials")] public bool StreakPostgameEnabled { get; set; }
    [JsonProperty("grace_period")] public int GracePeriod { get; set; }
    /// <summary>
    /// On by default, but the main switch isn't, so empty data still gives false for
    /// PwFContinueEnabled.
    /// </summary>
    [JsonProperty("pwf_interstitials")] public bool PwFContinue { get; set; } = true;
}

/// <summary>The old table of interstitial adverts, which <see cref="AdParametersConfigProvider"/> has replaced.</summary>
internal sealed class InterstitialAdsConfig : RemoteConfig<InterstitialAdsConfig, InterstitialAdsConfigData>, IInterstitialAdsConfigProvider
{
    private InterstitialAdsConfig() { }

    /// <summary>
    /// These five pass the data on unchanged. The numbers don't become 0 when the main switch is
    /// off.
    /// </summary>
    public bool InterstitialsEnabled => Data.InterstitialsEnabled;
    public int Cooldown => Data.Cooldown;
    public int MinimalLevel => Data.MinimalLevel;
    public int MaxNumberPerSession => Data.MaxNumberPerSession;
    public int GracePeriod => Data.GracePeriod;

    /// <summary>
    /// True only if both flags are: with "interstitials" false and "pve_pre_game_interstitials"
    /// true, this is false.
    /// </summary>
    public bool PVEpregameEnabled => Data is { InterstitialsEnabled: true, PVEpregameEnabled: true };
    public bool PVEpostgameEnabled => Data is { InterstitialsEnabled: true, PVEpostgameEnabled: true };
    public bool PVPpostgameEnabled => Data is { InterstitialsEnabled: true, PVPpostgameEnabled: true };
    public bool StreakPregameEnabled => Data is { InterstitialsEnabled: true, StreakPregameEnabled: true };
    public bool StreakPostgameEnabled => Data is { InterstitialsEnabled: true, StreakPostgameEnabled: true };
    public bool PwFContinueEnabled => Data is { InterstitialsEnabled: true, PwFContinue: true };

    protected override string DataPath => "Data/InterstitialAds";
    protected override string RemoteConfigPath => "interstitialAds";
}
