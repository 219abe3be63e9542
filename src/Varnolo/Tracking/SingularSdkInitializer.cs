using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Tracking;

/// <summary>Starts the attribution and tells it by name what happens.</summary>
public sealed class SingularSdkInitializer(TimeProvider? clock = null) : OnlineStart("Singular", "singular_sdk_initialised", autoInitialize: false)
{
    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private ISingularSDK _singular = null!;
    private IPlayerIdProvider _playerIdProvider = null!;
    private IGatewayService _gatewayService = null!;

    public override async Task<bool> TryConnect()
    {
        await WaitForSingularInstance();
        _singular.SetCustomUserId(await _playerIdProvider.Initialize());
        return true;
    }

    /// <summary>Returns at once; what cannot be sent is noted in the log.</summary>
    public async void SendEvent(string eventName)
    {
        try
        {
            await _gatewayService.ExecuteOnlineTask(ServiceId, Send, GiveUp);
        }
        catch (Exception exception)
        {
            Log.Warning($"[SingularSDKInitializer] {eventName} could not be sent: {exception.Message}");
        }

        Task Send()
        {
            _singular.Event(eventName);
            return Task.CompletedTask;
        }

        Task GiveUp()
        {
            Log.Info($"[SingularSDKInitializer] service Offline could not send event: {eventName}");
            return Task.CompletedTask;
        }
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _singular);
        dependencyResolver.Inject(out _playerIdProvider);
        dependencyResolver.Inject(out _gatewayService);
    }

    private async Task WaitForSingularInstance(int maxAttempts = 10, int delayMilliseconds = 1000)
    {
        for (var attempt = 1; attempt <= maxAttempts; attempt++)
        {
            try
            {
                _singular.InitializeSingularSDK();
                return;
            }
            catch (Exception exception) when (exception.Message.Contains("no instance available"))
            {
                Log.Warning($"SingularSDK not yet initialized. Attempt {attempt} of {maxAttempts}. Retrying...");
                await Task.Delay(TimeSpan.FromMilliseconds(delayMilliseconds), _clock);
            }
        }
        throw new TimeoutException("Timed out waiting for SingularSDK instance to be initialized.");
    }
}

/// <summary>Passes on names and nothing else.</summary>
public sealed class SingularTrackingService : BaseTrackingService
{
    private SingularSdkInitializer _singularSdkInitializer = null!;

    public override void SendEvent(AnalyticEvent analyticEvent) => _singularSdkInitializer.SendEvent(analyticEvent.EventName);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _singularSdkInitializer);
}
