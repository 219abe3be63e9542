using System.Runtime.CompilerServices;
using Varnolo.Match.Engine;

namespace Varnolo.Tutorial;

/// <summary>
/// Walks through the steps of a lesson. A step may ask for one pit or one boost; then everything else is refused,
/// and the step is over when its input has really been taken.
/// </summary>
public sealed class TutorialStepManager(TutorialMatchModifier? tutorialModifier)
{
    private static readonly ConditionalWeakTable<TutorialMatchModifier, TutorialStepManager> Managers = [];

    private readonly TutorialStep[] _steps = tutorialModifier?.TutorialSteps ?? [];
    private int _currentStepIndex;
    private bool _isAdvancing;

    public event Action<TutorialStep>? OnStepCompleted;
    public event Action<TutorialStep>? OnStepAdvanced;
    public event Action? OnTutorialCompleted;

    /// <summary>Somebody has tapped what the step doesn't ask for.</summary>
    public event Action? OnInputRefused;

    public TutorialStep? CurrentStep => IsCompleted ? null : _steps[_currentStepIndex];

    public bool IsActive => !IsCompleted;

    public bool IsCompleted => _currentStepIndex >= _steps.Length;

    /// <summary>True while only one input is wanted.</summary>
    public bool ShouldBlockInput => CurrentStep?.Highlight != null;

    public string? ExpectedInputType => CurrentStep?.Highlight?.Type;

    /// <summary>The one manager of a match, for everybody who follows its lesson.</summary>
    public static TutorialStepManager For(TutorialMatchModifier modifier) => Managers.GetValue(modifier, static modifier => new(modifier));

    public bool ValidateSlotInput(int slotIndex) => Validate(HighlightType.Slot, "slot", slotIndex, static data => data.SlotIndex);

    public bool ValidateBoostInput(string? boostId) => Validate(HighlightType.Boost, "boost", boostId, static data => data.BoostId);

    /// <summary>Tells that a valid input has had its effect.</summary>
    public void ConfirmInput()
    {
        if (ShouldBlockInput) ManualAdvanceStep();
    }

    /// <summary>Goes on without the input that the step may ask for.</summary>
    public void ManualAdvanceStep()
    {
        if (CurrentStep is not { } step || _isAdvancing) return;
        _isAdvancing = true;
        try
        {
            OnStepCompleted?.Invoke(step);

            // Whoever heard of it may have ended the lesson.
            if (CurrentStep != step) return;
            _currentStepIndex++;
            if (CurrentStep is { } next)
            {
                Log.Info($"[TutorialStepManager] Advanced to step {_currentStepIndex}");
                OnStepAdvanced?.Invoke(next);
            }
            else CompleteTutorial();
        }
        finally
        {
            _isAdvancing = false;
        }
    }

    /// <summary>From now on every input is welcome.</summary>
    public void CompleteTutorial()
    {
        Log.Info("[TutorialStepManager] Tutorial completed!");
        _currentStepIndex = _steps.Length;
        OnTutorialCompleted?.Invoke();
    }

    /// <summary>Begins the lesson anew.</summary>
    public void Reset() => _currentStepIndex = 0;

    private bool Validate<T>(string type, string name, T input, Func<TutorialHighlightData, T> expected)
    {
        if (CurrentStep is not { } step) return true;
        if (_isAdvancing) return Refuse("Ignoring input - not waiting for input during step transition");
        if (step.Highlight is not { } highlight) return true;
        if (highlight.Type != type) return Refuse($"Step {_currentStepIndex} expects {highlight.Type} input, not {name}");
        if (highlight.Data is { } data && Equals(expected(data), input)) return true;
        return Refuse($"Invalid {name} input. Expected: {(highlight.Data == null ? null : expected(highlight.Data))}, Got: {input}");
    }

    private bool Refuse(string reason)
    {
        OnInputRefused?.Invoke();
        Log.Info($"[TutorialStepManager] {reason}");
        return false;
    }
}
