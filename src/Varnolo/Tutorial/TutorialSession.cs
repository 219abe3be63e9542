using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

public enum TutorialStepType { Slides, Goal, InGame }

internal enum TutorialStepState { Todo, InProgress, Completed }

/// <summary>What one level has to teach, from the tap on it to the end of its match: slides, a goal, moves on the board.</summary>
/// <param name="tutorialKey">Of the rule, boost or perk; null when there is only a goal.</param>
internal sealed class TutorialSession(int level, string? tutorialKey, Action? gameCallback) : ITutorialSession
{
    public int Level => level;
    public string? TutorialKey => tutorialKey;

    /// <summary>Starts the level.</summary>
    public Action? GameCallback => gameCallback;
    public List<TutorialStep> Steps { get; } = [];

    public bool HasPendingSteps => Steps.Exists(static step => step.State != TutorialStepState.Completed);
    public bool HasPendingInGameSteps => Steps.Exists(static step => step is { Type: TutorialStepType.InGame, State: not TutorialStepState.Completed });
    public bool IsComplete => !HasPendingSteps;

    public void AddStep(TutorialStepType type, string? key, object? data) => Steps.Add(new(type, key, data));

    public TutorialStep? GetNextStep() => Steps.Find(static step => step.State == TutorialStepState.Todo);

    /// <summary>What is learnt for good: a goal alone teaches nothing.</summary>
    public string? GetSaveKey() =>
        Steps.Exists(static step => step is { Type: not TutorialStepType.Goal, State: TutorialStepState.Completed }) && !string.IsNullOrEmpty(tutorialKey)
            ? tutorialKey
            : null;

    /// <param name="data">A slide deck or a goal, as the tables have them.</param>
    public sealed class TutorialStep(TutorialStepType type, string? tutorialKey, object? data)
    {
        public TutorialStepType Type => type;
        public TutorialStepState State { get; set; }
        public string? TutorialKey => tutorialKey;
        public object? Data => data;
    }
}
