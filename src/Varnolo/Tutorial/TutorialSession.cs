using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

public enum TutorialStepType { Slides, Goal, InGame }

internal enum TutorialStepState { Todo, InProgress, Completed }

/// <summary>Everything that one level teaches: slides and a goal before the match, and moves on the board.</summary>
/// <param name="tutorialKey">The key of the rule, boost or perk, or null if there is only a goal.</param>
internal sealed class TutorialSession(int level, string? tutorialKey, Action? gameCallback) : ITutorialSession
{
    public int Level => level;
    public string? TutorialKey => tutorialKey;

    /// <summary>The callback that starts the level.</summary>
    public Action? GameCallback => gameCallback;
    public List<TutorialStep> Steps { get; } = [];

    public bool HasPendingInGameSteps => Steps.Exists(static step => step is { Type: TutorialStepType.InGame, State: not TutorialStepState.Completed });

    public void AddStep(TutorialStepType type, string? key, object? data) => Steps.Add(new(type, key, data));

    public TutorialStep? GetNextStep() => Steps.Find(static step => step.State == TutorialStepState.Todo);

    /// <summary>Returns the key to save as learnt, or null if only a goal was shown.</summary>
    public string? GetSaveKey()
    {
        var hasTaughtKey = Steps.Exists(static step => step is { Type: not TutorialStepType.Goal, State: TutorialStepState.Completed });
        return hasTaughtKey && !string.IsNullOrEmpty(tutorialKey) ? tutorialKey : null;
    }

    /// <summary>A part of the session: slides, a goal, or a whole lesson on the board, which has steps of its own.</summary>
    /// <param name="data">The slide deck or the goal to show, as stored in the tables. Null for a lesson on the board.</param>
    public sealed class TutorialStep(TutorialStepType type, string? tutorialKey, object? data)
    {
        public TutorialStepType Type => type;
        public TutorialStepState State { get; set; }
        public string? TutorialKey => tutorialKey;
        public object? Data => data;
    }
}
