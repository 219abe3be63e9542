using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Ads;

/// <summary>Those who have adverts to show.</summary>
public interface IAdNetwork : IService
{
    /// <summary>Told of every advert that was seen, with what it has earned.</summary>
    event Action<AdRevenue>? RevenuePaid;

    /// <summary>Connects; false when there will be no adverts for now.</summary>
    Task<bool> Start(string userId);

    /// <summary>Fetches the next advert; false when there is none.</summary>
    Task<bool> Load(AdType type);

    bool IsReady(AdType type);

    /// <summary>Shows the advert that is ready and ends when the game is back: completed, skipped or failed.</summary>
    Task<AdOutcome> Show(AdType type, string placement);
}
