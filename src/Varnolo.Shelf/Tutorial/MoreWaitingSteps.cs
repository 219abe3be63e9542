using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tutorial;

/// <summary>Completes after a number of seconds.</summary>
internal sealed class OnboardAwaitTime : WaitingOnboardStep
{
    public float Delay { get; init; }

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (seconds >= Delay) CompleteStep();
    }
}

/// <summary>Completes when the player is on the home page. If that takes longer than the delay, it points at its target.</summary>
internal sealed class OnboardAwaitHomeClick : WaitingOnboardStep
{
    public float Delay { get; init; }
    public required Page HomePage { get; init; }

    protected override void Wait(float seconds)
    {
        if (HomePage.IsShowing()) CompleteStep();
        else if (seconds >= Delay) Show();
    }
}

/// <summary>Points at its target as soon as the player is on a certain page.</summary>
internal sealed class NavigateOnboardStep : WaitingOnboardStep
{
    public required Page AwaitingPage { get; init; }

    protected override void Wait(float seconds)
    {
        if (AwaitingPage.IsShowing()) Show();
    }
}

/// <summary>Completes when the player has reached a page.</summary>
internal sealed class AwaitPageOnboardStep : WaitingOnboardStep
{
    public required Page WaitingPage { get; init; }

    protected override void Wait(float seconds)
    {
        if (WaitingPage.IsShowing()) CompleteStep();
    }
}
