using Stagix;

namespace Varnolo.Tutorial;

/// <summary>One thing that a newcomer is shown.</summary>
public class OnboardStep : Stagelet
{
    /// <summary>What it points at. The screen that has it sets it.</summary>
    public Stagenode? HighlightTarget { get; set; }
}

/// <summary>Waits until something has come on screen, or gone.</summary>
public sealed class OnboardAwaitStagenode : OnboardStep
{
    public Stagenode? WaitingObject { get; set; }
}
