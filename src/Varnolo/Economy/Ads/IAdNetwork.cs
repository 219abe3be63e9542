using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>A source of adverts.</summary>
public interface IAdNetwork : IService
{
    /// <summary>Raised with the revenue of every advert that was watched.</summary>
    event Action<AdRevenue>? RevenuePaid;

    /// <summary>Connects to the network. Returns false if there are no adverts for now.</summary>
    Task<bool> Start(string userId);

    /// <summary>Loads the next advert. Returns false if there is none.</summary>
    Task<bool> Load(AdType type);

    bool IsReady(AdType type);

    /// <summary>
    /// Shows the loaded advert. When the player is back in the game, returns whether it was completed, skipped or failed. The game waits for that as long as it
    /// takes if the advert has a reward, so the network's adapter must always return.
    /// </summary>
    Task<AdOutcome> Show(AdType type, string placement);
}
