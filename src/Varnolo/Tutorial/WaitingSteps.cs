using Stagix;

namespace Varnolo.Tutorial;

/// <summary>A step that checks in every frame whether to point at its target or to complete.</summary>
public abstract class WaitingOnboardStep : OnboardStep
{
    private double? _startTime;

    /// <summary>Whether to point at the target while waiting, rather than only afterwards.</summary>
    protected virtual bool ShowsAtOnce => false;

    public override void OnDisplayStep()
    {
        _startTime = Stage.Clock.UnscaledTime;
        if (ShowsAtOnce) base.OnDisplayStep();
    }

    /// <param name="seconds">How long the step has been waiting.</param>
    protected abstract void Wait(float seconds);

    /// <summary>Stops waiting and points at the target. The player completes the step.</summary>
    protected void Show()
    {
        _startTime = null;
        base.OnDisplayStep();
    }

    protected internal override void Leave()
    {
        _startTime = null;
        base.Leave();
    }

    protected override void Update()
    {
        base.Update();
        if (_startTime is { } startTime) Wait((float)(Stage.Clock.UnscaledTime - startTime));
    }
}

/// <summary>Completes when an object has appeared on the screen or has left it.</summary>
public sealed class OnboardAwaitStagenode : WaitingOnboardStep
{
    public Stagenode? WaitingObject { get; set; }

    /// <summary>True to wait until the object appears, false to wait until it's gone.</summary>
    public bool State { get; init; } = true;

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (WaitingObject is null || WaitingObject.ActiveInTree == State) CompleteStep();
    }
}
