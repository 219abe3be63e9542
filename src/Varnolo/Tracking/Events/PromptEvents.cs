using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

// The game asks the player for consent before the onboarding. "ATT" is the permission to track them across apps, but these events also report the questions
// about terms and notifications.

/// <summary>Reported when the player has answered one of the questions.</summary>
public sealed class EnteredATTFlowEvent(AppATTClickEventData data) : AnalyticEvent(Constants.Events.ATTPromptClick, new()
{
    [Parameter.ATTScreenName] = data.ScreenName,
    [Parameter.ATTButtonClicked] = data.ButtonClicked,
});

public sealed record AppATTClickEventData(string? ScreenName, string? ButtonClicked);

/// <summary>Reported when one of the questions is shown.</summary>
public sealed class OpenATTPromptViewEvent(AppATTViewEventData data) : AnalyticEvent(Constants.Events.ATTPromptViewOpen, new()
{
    [Parameter.ATTScreenName] = data.ScreenName,
});

public sealed record AppATTViewEventData(string? ScreenName);
