/*
 * Tests the path of an analytics event from a tracked factory delegate through the manager's queue
 * and the Firebase sink to the SDK interface, where BusWorld records it as text. Nothing moves by
 * itself: a test starts the manager, completes or fails the player load, and triggers each frame.
 * Further checks cover how default parameters merge into events. The event factory is initialized
 * through a static call, so the order of steps matters there.
 */
using Varnolo.Core.Services;
using Varnolo.Tests.Match;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Tests.Tracking;

public class EventBusTests
{
    [Fact]
    public void Events_are_queued_until_the_player_has_loaded()
    {
        using var world = new BusWorld();
        // Tracked before the manager is started, so the queue has to accept events from the very
        // beginning.
        world.Manager.Track(static () => new CoinsEarnEvent(new EconomyTrackingEventData("iap_offer", 5, 15, "Saga", 3)));
        world.Manager.Track(static () => new OfflineTriggerEvent(true, null));
        world.Start();
        world.Frame();
        // The manager is running and a frame has passed, but the load is still pending, so nothing
        // may be sent yet.
        Assert.Empty(world.Sent);

        world.Player.SetResult();
        world.Manager.Track(static () => new OpenATTPromptViewEvent(new AppATTViewEventData("att")));
        world.Frame();
        // The queued events come first, in the order of tracking. The default hc_balance is
        // appended to the first two but not to app_att_view, so defaults do not apply to every
        // event type.
        Assert.Equal(
        [
            "ge_coins_earn source=iap_offer delta_amount=5 new_amount=15 game_mode=Saga game_number=3 hc_balance=7",
            "gp_offline_trigger offline_switch=True previous_screen=null hc_balance=7",
            "app_att_view screen_name=att",
        ], world.Sent);
    }

    [Fact]
    public void A_failed_player_load_or_event_does_not_block_other_events()
    {
        using var log = new ErrorLog();
        using var world = new BusWorld();
        world.Start();
        // The factory itself throws, so the failure occurs when the manager creates the event and
        // not in this call. It must cost only this event.
        world.Manager.Track(static () => throw new InvalidOperationException("no balance"));
        world.Manager.Track(static () => new OfflineTriggerEvent(false, "Map"));
        world.Frame();
        world.Player.SetException(new IOException("no disk"));
        world.Manager.Track(static () => new OfflineTriggerEvent(true, "Map"));
        world.Frame();
        // Both events arrive without hc_balance, since the defaults are unavailable after a failed
        // load. One was tracked before the failure and one after it.
        Assert.Equal(["gp_offline_trigger offline_switch=False previous_screen=Map", "gp_offline_trigger offline_switch=True previous_screen=Map"], world.Sent);
        // Matches the two failures: the event factory that threw and the player load.
        Assert.Equal(2, log.Errors.Count);
    }

    [Fact]
    public void Default_parameters_override_values_of_new_events_but_not_of_existing_ones()
    {
        using var world = new BusWorld();
        var data = new EconomyTrackingEventData("", 1, 2, null, 0);
        // Must run before Initialize below. Building a BusWorld without starting its manager is
        // not enough to make the factory usable.
        Assert.Contains(
            "not initialized",
            Assert.Throws<InvalidOperationException>(() => AnalyticEventFactory.CreateEvent<GemsEarnEvent, EconomyTrackingEventData>(data)).Message);

        AnalyticEventFactory.Initialize(new Defaults(new() { ["new_amount"] = 99, ["hc_balance"] = 7 }));
        // CreateEvent lets the default win, so new_amount 2 becomes 99, and hc_balance is added at
        // the end. The null game mode leaves two underscores in a row.
        Assert.Equal("ge_gems_earn_source__delta_amount_1_new_amount_99_game_mode__game_number_0_hc_balance_7",
            AnalyticEventFactory.CreateEvent<GemsEarnEvent, EconomyTrackingEventData>(data).ToSingleString());
        var injected = new GemsEarnEvent(data);
        // Injection into an existing event only fills gaps: new_amount stays 2 although the
        // default is 99.
        AnalyticEventFactory.InjectDefaultParameters(injected);
        Assert.Equal(2, injected.Parameters["new_amount"]);
        Assert.StartsWith(
            "AppLoadingFinished must", Assert.Throws<ArgumentException>(() => AnalyticEventFactory.CreateEvent<AppLoadingFinished, object>(data)).Message);
    }

    private sealed class Defaults(ParameterMap parameters) : BaseService(autoInitialize: false), IDefaultParameterService
    {
        /// <summary>
        /// Left pending until a test completes or fails it, which decides when and how the player
        /// load ends.
        /// </summary>
        public TaskCompletionSource Loading { get; } = new();

        /// <summary>
        /// Builds a new map for each call, so callers do not receive the instance held here.
        /// </summary>
        public ParameterMap GetDefaultParameters() => new(parameters);
        protected override Task OnInitialize() => Loading.Task;
    }

    /// <summary>The event bus and its sink, with frames triggered by the test.</summary>
    private sealed class BusWorld : BaseService, IFirebaseAnalyticsLogEvents, IDisposable
    {
        private readonly ServiceRegistry _registry = new();
        private readonly FakeHooks _hooks = new();
        private readonly FirebaseTrackingService _sink = new();
        private readonly Defaults _defaults = new(new() { ["hc_balance"] = 7 });

        public BusWorld() : base(autoInitialize: false)
        {
            _registry.RegisterService<IStagixHooksProvider>(_hooks);
            _registry.RegisterService<IFirebaseAnalyticsLogEvents>(this);
            _registry.RegisterService<IDefaultParameterService>(_defaults);
            _registry.RegisterService(Manager);
            _registry.RegisterService(_sink);
            Manager.AddTrackingService(_sink);
            // The sink is subscribed to each reported event type, as an event has to pass both the
            // manager and the sink to reach Sent.
            foreach (var reported in TrackingServices.ReportedEvents) _sink.Subscribe(reported);
            // Comes after the registrations, because the services look each other up in the
            // registry.
            _registry.ResolveServiceDependencies(null);
        }

        public VarnoloTrackingServiceManager Manager { get; } = new();
        public TaskCompletionSource Player => _defaults.Loading;
        public List<string> Sent { get; } = [];

        /// <summary>
        /// Kept out of the constructor so that tests can track events before the manager starts.
        /// </summary>
        public void Start() => Manager.Initialize();
        public void Frame() => _hooks.Tick();
        public void LogEvent(string name) => Sent.Add(name);
        /// <summary>
        /// Puts the name first and keeps the parameter order, so the assertions also check that
        /// order.
        /// </summary>
        public void LogEvent(string name, AnalyticsParameter[] parameters) =>
            Sent.Add(string.Join(' ', parameters.Select(static parameter => $"{parameter.Name}={parameter.Value}").Prepend(name)));
        public void SetUserProperty(string name, string value) { }

        public override void Dispose()
        {
            Manager.Dispose();
            _sink.Dispose();
            base.Dispose();
        }

        protected override Task OnInitialize() => Task.CompletedTask;
    }
}
