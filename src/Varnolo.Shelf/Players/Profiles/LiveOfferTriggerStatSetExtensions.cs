namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="LiveOfferTriggerStatSet"/> that the game doesn't use.</summary>
internal static class LiveOfferTriggerStatSetExtensions
{
    extension(LiveOfferTriggerStatSet liveOfferTriggerStatSet)
    {
        /// <summary>Returns the counts for an offer, or null if there are none yet.</summary>
        public LiveOfferTriggerStat? GetLiveOfferTriggerStat(string id) => liveOfferTriggerStatSet.LiveOfferTriggerStats.Find(stat => stat.Id == id);

        /// <summary>Returns the counts for an offer. Creates them if necessary.</summary>
        public LiveOfferTriggerStat RetrieveLiveOfferTriggerStat(string id)
        {
            if (liveOfferTriggerStatSet.GetLiveOfferTriggerStat(id) is { } existing) return existing;
            var stat = new LiveOfferTriggerStat { Id = id };
            liveOfferTriggerStatSet.LiveOfferTriggerStats.Add(stat);
            return stat;
        }
    }
}
