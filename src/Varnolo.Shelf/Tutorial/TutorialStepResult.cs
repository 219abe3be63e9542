namespace Varnolo.Tutorial;

/// <summary>How a part of a session ended, for whoever wants to hear it in one piece.</summary>
/// <param name="ErrorMessage">Null when it went well.</param>
internal sealed record TutorialStepResult(bool Success, string? TutorialKey, string? StepId, TutorialStepType StepType, string? ErrorMessage)
{
    public static TutorialStepResult CreateSuccess(string? tutorialKey, string? stepId, TutorialStepType stepType) =>
        new(true, tutorialKey, stepId, stepType, null);

    public static TutorialStepResult CreateFailure(string? tutorialKey, string? stepId, TutorialStepType stepType, string errorMessage) =>
        new(false, tutorialKey, stepId, stepType, errorMessage);

    public static TutorialStepResult CreateError(string? tutorialKey, string? stepId, TutorialStepType stepType, string errorMessage) =>
        CreateFailure(tutorialKey, stepId, stepType, errorMessage);
}
