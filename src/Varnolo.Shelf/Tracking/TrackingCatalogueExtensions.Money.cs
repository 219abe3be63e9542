using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>Members of <see cref="TrackingCatalogue"/> that the game doesn't use.</summary>
internal static partial class TrackingCatalogueExtensions
{
    extension(ITrackingManager tracking)
    {
        /// <param name="skinsGained">The number of skins that are new to the player.</param>
        /// <param name="boosters">The number of each boost, by id.</param>
        public void LogChestRewardCollect(
            string? chestId, string? chestType, int skinsGained, IReadOnlyDictionary<string, int> boosters, int perkShards, int stoneShards)
        {
            List<AnalyticsParameter> parameters = [(P.ChestId, chestId), (P.ChestType, chestType), (P.SkinsGained, skinsGained)];
            if (boosters.Count > 0) parameters.Add((P.BoostsGained, TrackingCatalogue.Counts(boosters)));
            parameters.Add((P.PerkShardsGained, perkShards));
            parameters.Add((P.StoneShardsGained, stoneShards));
            tracking.Log(E.ProChestRewardCollected, [.. parameters]);
        }
    }
}
