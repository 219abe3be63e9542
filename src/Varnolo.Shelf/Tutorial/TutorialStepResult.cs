namespace Varnolo.Tutorial;

/// <summary>The result of one step of a tutorial.</summary>
/// <param name="ErrorMessage">Null if the step succeeded.</param>
internal sealed record TutorialStepResult(bool Success, string? TutorialKey, string? StepId, TutorialStepType StepType, string? ErrorMessage)
{
    public static TutorialStepResult CreateSuccess(string? tutorialKey, string? stepId, TutorialStepType stepType) =>
        new(true, tutorialKey, stepId, stepType, null);

    public static TutorialStepResult CreateFailure(string? tutorialKey, string? stepId, TutorialStepType stepType, string errorMessage) =>
        new(false, tutorialKey, stepId, stepType, errorMessage);

    /// <summary>The same as <see cref="CreateFailure"/>, for callers that report an exception.</summary>
    public static TutorialStepResult CreateError(string? tutorialKey, string? stepId, TutorialStepType stepType, string errorMessage) =>
        CreateFailure(tutorialKey, stepId, stepType, errorMessage);
}
