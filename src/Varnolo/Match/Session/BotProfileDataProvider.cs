/*
 * Converts rows of the bot config into `BotProfileData` on each call and caches nothing, so both
 * lookups share one conversion and its defaults.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session.Levels;

namespace Varnolo.Match.Session;

/// <summary>Provides the bots' playing styles from the config table.</summary>
internal sealed partial class BotProfileDataProvider() : BaseService(autoInitialize: false), IBotProfileDataProvider
{
    [Injected] private partial IBotProfileConfigProvider BotProfiles { get; }

    /// <summary>
    /// The spread converts all rows immediately, so callers get a finished list instead of a query
    /// that would run again on each enumeration.
    /// </summary>
    public IReadOnlyList<BotProfileData> GetAllBotProfileData() => [.. BotProfiles.GetAllBotProfiles().Select(ConvertConfigToData)];

    public BotProfileData GetBotProfileData(string profileId) => ConvertConfigToData(BotProfiles.GetBotProfileConfig(profileId));

    protected override Task OnInitialize() => Task.CompletedTask;

    private static BotProfileData ConvertConfigToData(BotProfileConfigItem row) => new()
    {
        ProfileId = row.ProfileId ?? "",
        Heuristics =
        [
            new()
            {
                // A row without heuristics and a row missing single weights get the same defaults,
                // because `?.` passes null on to `??`. An explicit 0 is kept.
                WinWeight = row.Heuristics?.WinWeight ?? 100,
                ExtraMoveWeight = row.Heuristics?.ExtraMoveWeight ?? 1,
                CaptureWeight = row.Heuristics?.CaptureWeight ?? 2,
                StoreValueWeight = row.Heuristics?.StoreValueWeight ?? 2,
                BoostWeight = row.Heuristics?.BoostWeight ?? 0,
            },
        ],
        SearchDepth = row.SearchDepth ?? 1,
        StandardMoveCullWeight = row.StandardMoveCullWeight ?? 0,
    };
}
