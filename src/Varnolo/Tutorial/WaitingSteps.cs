using Stagix;

namespace Varnolo.Tutorial;

/// <summary>Looks in every frame whether it can point at its target, or is over.</summary>
public abstract class WaitingOnboardStep : OnboardStep
{
    private double? _begin;

    /// <summary>Points at its target while it waits, not only after.</summary>
    protected virtual bool ShowsAtOnce => false;

    public override void OnDisplayStep()
    {
        _begin = Stage.Clock.UnscaledTime;
        if (ShowsAtOnce) base.OnDisplayStep();
    }

    /// <param name="seconds">How long it has waited.</param>
    protected abstract void Wait(float seconds);

    /// <summary>Ends the waiting: the rest is up to the player.</summary>
    protected void Show()
    {
        _begin = null;
        base.OnDisplayStep();
    }

    protected internal override void Leave()
    {
        _begin = null;
        base.Leave();
    }

    protected override void Update()
    {
        base.Update();
        if (_begin is { } begin) Wait((float)(Stage.Clock.UnscaledTime - begin));
    }
}

/// <summary>Is over when something has come on screen, or gone.</summary>
public sealed class OnboardAwaitStagenode : WaitingOnboardStep
{
    public Stagenode? WaitingObject { get; set; }

    /// <summary>True to wait until it is there.</summary>
    public bool State { get; init; } = true;

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (WaitingObject?.ActiveInTree != !State) CompleteStep();
    }
}
