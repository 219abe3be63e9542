using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tutorial;

/// <summary>Is over after some seconds.</summary>
internal sealed class OnboardAwaitTime : WaitingOnboardStep
{
    public float Delay { get; init; }

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (seconds >= Delay) CompleteStep();
    }
}

/// <summary>Points the way home, unless the player finds it by himself.</summary>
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

/// <summary>Points at something on a page as soon as the player is there.</summary>
internal sealed class NavigateOnboardStep : WaitingOnboardStep
{
    public required Page AwaitingPage { get; init; }

    protected override void Wait(float seconds)
    {
        if (AwaitingPage.IsShowing()) Show();
    }
}

/// <summary>Is over when the player has come to a page.</summary>
internal sealed class AwaitPageOnboardStep : WaitingOnboardStep
{
    public required Page WaitingPage { get; init; }

    protected override void Wait(float seconds)
    {
        if (WaitingPage.IsShowing()) CompleteStep();
    }
}
