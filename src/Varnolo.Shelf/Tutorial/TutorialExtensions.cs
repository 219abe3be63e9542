/*
 * Adds a switch and progress queries to the tutorial classes, all computed from their current
 * state.
 */
namespace Varnolo.Tutorial;

/// <summary>Members of the tutorial that the game doesn't use.</summary>
internal static class TutorialExtensions
{
    extension(TutorialService tutorials)
    {
        public void OverrideOnboardingSequence() => tutorials.OverrideOnboarding = true;
    }

    extension(TutorialSession session)
    {
        // False for a session without steps, which therefore counts as complete in IsComplete.
        public bool HasPendingSteps => session.Steps.Exists(static step => step.State != TutorialStepState.Completed);

        public bool IsComplete => !session.HasPendingSteps;
    }

    extension(TutorialSessionEvaluator evaluator)
    {
        public bool SessionInProgress => evaluator.GetCurrentSession() != null;
    }
}
