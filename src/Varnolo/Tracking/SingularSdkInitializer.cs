using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Tracking;

/// <summary>Starts the attribution service and sends it the names of events.</summary>
public sealed partial class SingularSdkInitializer(TimeProvider? clock = null)
    : BaseOnlineService("Singular", "singular_sdk_initialised", autoInitialize: false)
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial ISingularSDK Singular { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    public override async Task<bool> TryConnect()
    {
        await WaitForSingularInstance();
        Singular.SetCustomUserId(await PlayerIds.Initialize());
        return true;
    }

    /// <summary>Sends an event in the background. Failures are logged.</summary>
    public async void SendEvent(string eventName)
    {
        try
        {
            await GatewayService.ExecuteOnlineTask(ServiceId, Send, GiveUp);
        }
        catch (Exception exception)
        {
            Log.Warning($"[SingularSDKInitializer] Could not send {eventName}: {exception.Message}");
        }

        Task Send()
        {
            Singular.Event(eventName);
            return Task.CompletedTask;
        }

        Task GiveUp()
        {
            Log.Info($"[SingularSDKInitializer] service Offline could not send event: {eventName}");
            return Task.CompletedTask;
        }
    }

    /// <summary>Initialises the SDK. If it isn't ready yet, tries again every second.</summary>
    private async Task WaitForSingularInstance(int maxAttempts = 10, int delayMilliseconds = 1000)
    {
        for (var attempt = 1; attempt <= maxAttempts; attempt++)
        {
            try
            {
                Singular.InitializeSingularSDK();
                return;
            }
            // The SDK throws a general exception, so only the message tells that it isn't ready yet.
            catch (Exception exception) when (exception.Message.Contains("no instance available"))
            {
                Log.Warning($"SingularSDK not yet initialized. Attempt {attempt} of {maxAttempts}. Retrying...");
                await Task.Delay(TimeSpan.FromMilliseconds(delayMilliseconds), _clock);
            }
        }
        throw new TimeoutException("Timed out waiting for SingularSDK instance to be initialized.");
    }
}

/// <summary>Passes only the names of events to the attribution service.</summary>
internal sealed partial class SingularTrackingService : BaseTrackingService
{
    [Injected] private partial SingularSdkInitializer SingularSdkInitializer { get; }

    public override void SendEvent(AnalyticEvent analyticEvent) => SingularSdkInitializer.SendEvent(analyticEvent.EventName);
}
