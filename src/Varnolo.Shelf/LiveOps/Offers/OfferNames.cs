/*
 * Forwards calls about three kinds of offers to their services under other names. The lookups turn
 * the nullable result of Open into a bool with out values, and the offer they give out has the
 * type that the buying or advert call of the same service takes.
 */
using System.Diagnostics.CodeAnalysis;
using Varnolo.Economy.Offers;

namespace Varnolo.LiveOps.Offers;

/// <summary>Second names for members that show and sell offers.</summary>
internal static class OfferNames
{
    extension(StarterPackService packs)
    {
        public bool TryGetStarterPackData(out StarterPackOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
        {
            // Open is called once and its result kept, so the values and the bool describe the
            // same answer. On null, the caller gets a new offer, default prices and a null
            // session.
            var opened = packs.Open();
            (offer, prices, session) = opened ?? (new StarterPackOfferData(), default, null!);
            return opened != null;
        }

        public Task<bool> OnBuy(StarterPackOfferData offer) => packs.Buy(offer);
    }

    extension(NoAdsService noAds)
    {
        public bool TryGetNoAdsData(out NoAdsOfferData offer, out OfferViewPriceData prices, [NotNullWhen(true)] out OfferSession? session)
        {
            var opened = noAds.Open();
            (offer, prices, session) = opened ?? (new NoAdsOfferData(), default, null!);
            return opened != null;
        }

        public Task<bool> OnBuy(NoAdsOfferData offer) => noAds.Buy(offer);
    }

    extension(InfiniteLivesService lives)
    {
        public bool TryGetInfiniteLivesData(out InfiniteLivesOfferData offer, [NotNullWhen(true)] out OfferSession? session)
        {
            // This result carries no prices, so only two values are unpacked.
            var opened = lives.Open();
            (offer, session) = opened ?? (new InfiniteLivesOfferData(), null!);
            return opened != null;
        }

        public TimeSpan GetInfiniteLivesActiveDuration() => lives.LastGranted;

        public Task<bool> OnWatchAdPressed(InfiniteLivesOfferData offer) => lives.WatchAdvert(offer);
    }
}
