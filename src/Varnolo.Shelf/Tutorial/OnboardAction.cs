using Stagix;

namespace Varnolo.Tutorial;

/// <summary>An action that a step applies to its target.</summary>
public abstract class OnboardAction : Stagelet
{
    public abstract void Act(Stagenode target);
}
