/*
 * Starts the ad network for the current player and passes its revenue reports on to tracking.
 * Prepare notes the state of consent and subscribes to revenue, TryConnect starts the network once
 * the player's ID and the prompt are done, and Track wraps the connection in a loading phase that
 * carries the consent details.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Tracking;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Economy.Ads;

/// <summary>Connects to the ad network, which currently shows the game's own test adverts. A real network would be another <see cref="IAdNetwork"/>.</summary>
internal sealed partial class MaxSdkInitializer() : BaseOnlineService(Id, "max_sdk_initialised", autoInitialize: true)
{
    public const string Id = "MaxSDK";

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(10);

    [Injected] private partial IAdNetwork Network { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IUserConsent Consent { get; }
    [Injected] private partial ITrackingPrompt Prompt { get; }
    [Injected] private partial ILoadingPhaseTrackingManager Phases { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private bool _isFirstTime;

    public override async Task<bool> TryConnect()
    {
        var playerId = await PlayerIds.Initialize();
        await Prompt.Initialize();
        // The limit covers only the network's start, so a player can take longer than 10 seconds
        // over the prompt. If the start exceeds it, WaitAsync throws a TimeoutException rather
        // than returning false.
        return await Network.Start(playerId).WaitAsync(Timeout, GameClock.Instance);
    }

    protected override Task Prepare()
    {
        // Stored here, so that an answer given while connecting doesn't change what Track reports.
        _isFirstTime = !Consent.IsAnswered;
        Network.RevenuePaid += Report;
        Own(new Subscription(() => Network.RevenuePaid -= Report));
        return Task.CompletedTask;
    }

    protected override Task Track(string phase, Func<Task> connect) => Phases.TrackLoadingPhaseTask(async () =>
    {
        await connect();
        return [(P.FirstTimeConsent, _isFirstTime), (P.IsGdpr, Consent.IsGdprRegion)];
    }, phase, forceRunOnMainThread: true);

    private void Report(AdRevenue revenue) => TrackingManager.OnAdRevenuePaidEvent(revenue);
}
