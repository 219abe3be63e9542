/*
 * Plays the part of an ad network without contacting one. Loading only notes the type of advert in
 * a set, and showing takes its outcome from the preset answer or, without one, from a screen. Each
 * showing uses up the loaded advert, so the type must be loaded again before it's ready.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Settings.Device;
using Varnolo.Tracking;
using AdType = Varnolo.Economy.Ads.AdType;
using DeviceAdType = Varnolo.Settings.Device.AdType;

namespace Varnolo.Economy.StandIns;

/// <summary>Adverts that are generated on this machine. They earn nothing but take as long as real ones.</summary>
internal sealed partial class LocalAdverts() : BaseService(autoInitialize: false), IAdNetwork
{
    private readonly HashSet<AdType> _loaded = [];

    [Injected] private partial StandInAnswers Answers { get; }
    [Injected] private partial IStandInScreens Screens { get; }
    [Injected] private partial DeviceService DeviceService { get; }

    public event Action<AdRevenue>? RevenuePaid;

    public Task<bool> Start(string userId) => Task.FromResult(true);

    public Task<bool> Load(AdType type)
    {
        // Interstitial adverts that earn nothing would only annoy players, so only testers get them.
        if (type == AdType.Rewarded || Answers.HasTestStore) _loaded.Add(type);
        // Tells whether the type is loaded, even if this call didn't add it. An interstitial that
        // was loaded while the test store was open still counts after it closes.
        return Task.FromResult(_loaded.Contains(type));
    }

    /// <summary>
    /// Without a preset answer, Advert is null, which differs from NoneAvailable, so a loaded
    /// advert is ready.
    /// </summary>
    public bool IsReady(AdType type) => _loaded.Contains(type) && Answers.Advert != AdOutcome.NoneAvailable;

    public async Task<AdOutcome> Show(AdType type, string placement)
    {
        // Removed before the wait, so that the type isn't reported as ready while its advert is on
        // screen.
        _loaded.Remove(type);
        var outcome = Answers.Advert ?? await Screens.ShowAdvert(type);
        if (outcome.WasSeen()) RevenuePaid.Raise(CreateRevenue(type, placement), nameof(LocalAdverts));
        return outcome;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private AdRevenue CreateRevenue(AdType type, string placement)
    {
        var adUnit = DeviceService.GetAdUnitID(type == AdType.Rewarded ? DeviceAdType.Rewarded : DeviceAdType.Interstitial);
        return new(Revenue: 0, NetworkName: "Own", adUnit, AdFormat: type.ToString(), placement, NetworkPlacement: null);
    }
}
