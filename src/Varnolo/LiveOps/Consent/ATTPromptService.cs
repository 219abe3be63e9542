using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.LiveOps.Consent;

/// <summary>Asks for permission to track the player across apps, on platforms that require it.</summary>
public interface IATTPromptService : ITrackingPrompt
{
    /// <summary>Raised when the player must be asked for permission and the prompts are ready. Never happens on desktop systems.</summary>
    event Action? OnServiceReady;

    /// <summary>Completes with the player's answer. On desktop systems, this is always "no", without asking.</summary>
    Task<bool> GetUserPermissionTask();
    void SetUserPermissionResponse(bool accepted);

    /// <summary>Called by the loading scene as soon as its prompts can be shown.</summary>
    void SetReferenceStore(InitialReferenceStore store);
    ATTPromptConfigData GetPromptContent();

    /// <summary>Whether to ask the player, because the system requires it and the feature is switched on. Always false on desktop systems.</summary>
    bool IsPermissionRequired();
    void CreateATTPrePromptContinueClickedTrackingEvent();
    void CreateTOSUserResponseTrackingEvent();
    void CreateViewOpenedTrackingEvent(string viewName);
}

/// <summary>Desktop systems don't require permission to track players, so it counts as denied from the start and nothing waits for an answer.</summary>
internal sealed partial class ATTPromptService() : BaseService(autoInitialize: true), IATTPromptService
{
    private const string Screen = "native_att_prompt_screen";

    private readonly TaskCompletionSource<bool> _userPermissionSource = new(TaskCreationOptions.RunContinuationsAsynchronously);

    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial IATTPromptConfigProvider Config { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public event Action? OnServiceReady;

    /// <summary>The prompts of the loading scene. Null until they are created.</summary>
    public InitialReferenceStore? ReferenceStore { get; private set; }

    public Task<bool> GetUserPermissionTask() => _userPermissionSource.Task;

    public void SetReferenceStore(InitialReferenceStore store)
    {
        ReferenceStore = store;
        Log.Info("[ATT] Reference store set");
        if (IsPermissionRequired()) OnServiceReady?.Invoke();
    }

    public bool IsPermissionRequired() => DetermineIfPermissionRequired() && Features.GetFeatureState("ATTPrompt");

    /// <summary>Whether the system requires permission. Desktop systems never do.</summary>
    public bool DetermineIfPermissionRequired() => false;

    // The next four methods are only called by the prompt for this permission, which never appears on desktop systems.

    public ATTPromptConfigData GetPromptContent() => Config.Data;

    public void SetUserPermissionResponse(bool accepted)
    {
        Log.Info($"[ATT] User response received: {(accepted ? "Accepted" : "Denied")}");
        if (!_userPermissionSource.TrySetResult(accepted)) Log.Warning("[ATT] Attempted to set user permission response when task is already completed");
        CreateATTNativePromptClickedTrackingEvent(accepted);
    }

    public void CreateATTNativePromptClickedTrackingEvent(bool accepted) => TrackClick(Screen, accepted ? "allow" : "deny");

    public void CreateATTPrePromptContinueClickedTrackingEvent() => TrackClick(Screen, "continue");

    // Reports for other prompts, such as the terms of service.

    public void CreateNotificationsUserResponseTrackingEvent(bool accepted) =>
        TrackClick("native_notifications_popup", accepted ? "notifications_allow" : "notifications_deny");

    public void CreateTOSUserResponseTrackingEvent() => TrackClick("native_tos_popup", "continue");

    public void CreateViewOpenedTrackingEvent(string viewName) => Tracking.Track(() => new OpenATTPromptViewEvent(new(viewName)));

    protected override Task OnInitialize()
    {
        if (IsPermissionRequired()) return _userPermissionSource.Task;
        Log.Info("[ATT] Permission not required, skipping ATT prompt");
        _userPermissionSource.TrySetResult(false);
        return Task.CompletedTask;
    }

    private void TrackClick(string screen, string button) => Tracking.Track(() => new EnteredATTFlowEvent(new(screen, button)));
}
