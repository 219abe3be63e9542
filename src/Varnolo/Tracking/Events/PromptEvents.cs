using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

// "ATT" is the permission to track the player across apps. These events also report questions about terms and notifications.

/// <summary>Reported when the player answers a question about consent or permission.</summary>
public sealed class EnteredATTFlowEvent(AppATTClickEventData data) : AnalyticEvent(Constants.Events.PreOnboarding, new()
{
    [P.ATTScreenName] = data.ScreenName,
    [P.ATTButtonClicked] = data.ButtonClicked,
});

public sealed record AppATTClickEventData(string? ScreenName, string? ButtonClicked);

/// <summary>Reported when a question about consent or permission is shown.</summary>
public sealed class OpenATTPromptViewEvent(AppATTViewEventData data) : AnalyticEvent(Constants.Events.ATTPromptViewOpen, new()
{
    [P.ATTScreenName] = data.ScreenName,
});

public sealed record AppATTViewEventData(string? ScreenName);
