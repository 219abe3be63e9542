/*
 * Defines what the game can tell an attribution service, and an implementation that turns the
 * calls into entries in EventLog under one sink name. SingularSdkInitializer starts the service,
 * then sets the player's ID, and later passes the names of events to Event.
 */
using Varnolo.Core.Services;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>The attribution service, which measures where players come from.</summary>
public interface ISingularSDK : IService
{
    /// <summary>
    /// May throw an exception whose message contains "no instance available" while the SDK isn't
    /// ready. SingularSdkInitializer then waits and calls this again, so an implementation must
    /// accept repeated calls.
    /// </summary>
    void InitializeSingularSDK();
    void SetCustomUserId(string userId);
    void Event(string name);
    void AdRevenue(AdRevenue revenue);
    void InAppPurchase(string productId, double price, string currency);
}

/// <summary>Writes the data for the attribution service to the event log. A real service would need its own <see cref="ISingularSDK"/>.</summary>
internal sealed partial class SingularSDK() : BaseService(autoInitialize: false), ISingularSDK
{
    private const string Sink = "attribution";

    [Injected] private partial EventLog EventLog { get; }

    public void InitializeSingularSDK() { }

    public void SetCustomUserId(string userId) => EventLog.Report(Sink, "custom_user_id", (Parameter.PlayerID, userId));

    public void Event(string name) => EventLog.Report(Sink, name);

    /// <summary>
    /// Inside this class the plain name AdRevenue means this method, so the type's shared values
    /// need the Tracking prefix.
    /// </summary>
    public void AdRevenue(AdRevenue revenue) => EventLog.Report(Sink, "ad_revenue",
        (Parameter.AdPlatform, Tracking.AdRevenue.AdPlatform),
        (Parameter.Currency, Tracking.AdRevenue.Currency),
        (Parameter.AdRevenue, revenue.Revenue),
        (Parameter.AdUnitName, revenue.AdUnitId),
        (Parameter.AdSource, revenue.NetworkName),
        ("placement", revenue.Placement),
        (Parameter.AdType, revenue.AdFormat),
        (Parameter.NetworkPlacement, revenue.NetworkPlacement),
        (Parameter.DeviceType, Tracking.AdRevenue.DeviceType),
        (Parameter.Platform, Tracking.AdRevenue.Platform),
        (Parameter.Ecpm, revenue.Ecpm));

    /// <summary>
    /// The price is logged as given, in the given currency, without conversion.
    /// </summary>
    public void InAppPurchase(string productId, double price, string currency) =>
        EventLog.Report(Sink, "in_app_purchase", ("product_id", productId), ("price", price), (Parameter.Currency, currency));

    protected override Task OnInitialize() => Task.CompletedTask;
}
