using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when the application starts loading.</summary>
public sealed class AppLoadingStarted() : AnalyticEvent("app_loading_started_v2", LoadingTime.ToParameters());

/// <summary>Reported when the application is ready.</summary>
internal sealed class AppLoadingFinished() : AnalyticEvent(Constants.Events.AppLoadingCompleted, LoadingTime.ToParameters());

/// <summary>Reported when the player reaches a certain playing time on their first day, which is day 0. Times are in minutes.</summary>
public sealed class DayZeroEvent : AnalyticEvent
{
    /// <summary>Creates the additional event for players who have also completed a certain level by then.</summary>
    public DayZeroEvent(int days, int playtime, int levelCompleted) : base($"Dcmpt_days_{days}_playtime_{playtime}_level_{levelCompleted}") { }

    public DayZeroEvent(int days, int playtimeDuration) : base($"D{days}_playtime_{playtimeDuration}mins") { }
}

/// <summary>Reported when the machine goes offline or comes back online.</summary>
public sealed class OfflineTriggerEvent(bool offlineSwitch, string? previousScreen) : AnalyticEvent(Constants.Events.OfflineTrigger, new()
{
    [Parameter.OfflineSwitch] = offlineSwitch,
    [Parameter.PreviousScreen] = previousScreen,
});

/// <summary>Reported when an interstitial advert has been shown. The number seen so far is part of the event's name.</summary>
internal sealed class InterstitialAdShownEvent(int adsViewed) : AnalyticEvent($"watched_interstitial_{adsViewed}_video");

/// <summary>Reported for every step of a tutorial.</summary>
public sealed class TutorialEngagedEvent : AnalyticEvent
{
    public TutorialEngagedEvent(string? stepName, string? stepPhase) : base(Constants.Events.TutorialEngage, new()
    {
        [Parameter.StepName] = stepName,
        [Parameter.StepPhase] = stepPhase,
    }) { }

    public TutorialEngagedEvent(string? stepName, string? stepPhase, int stepNumber) : this(stepName, stepPhase) =>
        Parameters[Parameter.TutorialStepNumber] = stepNumber;
}
