using Stagix;

namespace Varnolo.Tutorial;

/// <summary>A step that waits for a condition before it points at its target or completes. It checks the condition every frame.</summary>
public abstract class WaitingOnboardStep : OnboardStep
{
    private double? _startTime;

    /// <summary>Whether to point at the target while the step is still waiting.</summary>
    protected virtual bool ShowsAtOnce => false;

    public override bool OnDisplayStep()
    {
        _startTime = Stage.Clock.UnscaledTime;
        if (ShowsAtOnce) return base.OnDisplayStep();
        // Nothing to show yet, so nothing can have failed.
        return true;
    }

    /// <summary>Called every frame while the step is waiting.</summary>
    /// <param name="seconds">How long the step has been waiting.</param>
    protected abstract void Wait(float seconds);

    /// <summary>Stops waiting and points at the target. The step is then complete when the player presses it.</summary>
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

/// <summary>Completes when a node appears on the screen or disappears from it.</summary>
public sealed class OnboardAwaitStagenode : WaitingOnboardStep
{
    public Stagenode? WaitingObject { get; set; }

    /// <summary>True to wait until the node appears, false to wait until it disappears.</summary>
    public bool State { get; init; } = true;

    protected override bool ShowsAtOnce => true;

    protected override void Wait(float seconds)
    {
        if (WaitingObject is null || WaitingObject.ActiveInTree == State) CompleteStep();
    }
}
