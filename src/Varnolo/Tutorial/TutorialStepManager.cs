using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Match.Engine.Modifiers;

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

    public TutorialStep? CurrentStep => IsCompleted ? null : _steps[_currentStepIndex];

    public bool IsActive => !IsCompleted;

    public bool IsCompleted => _currentStepIndex >= _steps.Length;

    /// <summary>True while only one input is wanted.</summary>
    public bool ShouldBlockInput => CurrentStep?.Highlight != null;

    public string? ExpectedInputType => CurrentStep?.Highlight?.Type;

    /// <summary>The one manager of a match, for everybody who follows its lesson.</summary>
    public static TutorialStepManager For(TutorialMatchModifier modifier) => Managers.GetValue(modifier, static modifier => new(modifier));

    public bool ValidateSlotInput(int slotIndex) => Validate(HighlightType.Slot, slotIndex, static data => data.SlotIndex);

    public bool ValidateBoostInput(string? boostId) => Validate(HighlightType.Boost, boostId, static data => data.BoostId);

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
        OnStepCompleted?.Invoke(step);
        _currentStepIndex++;
        if (CurrentStep is { } next)
        {
            Log.Info($"[TutorialStepManager] Advanced to step {_currentStepIndex}");
            OnStepAdvanced?.Invoke(next);
        }
        else CompleteTutorial();
        _isAdvancing = false;
    }

    /// <summary>From now on every input is welcome.</summary>
    public void CompleteTutorial()
    {
        Log.Info("[TutorialStepManager] Tutorial completed!");
        _currentStepIndex = _steps.Length;
        OnTutorialCompleted?.Invoke();
    }

    public void Reset() => _currentStepIndex = 0;

    private bool Validate<T>(string type, T input, Func<TutorialHighlightData, T> expected)
    {
        if (CurrentStep is not { } step) return true;
        if (_isAdvancing)
        {
            Log.Info("[TutorialStepManager] Ignoring input - not waiting for input during step transition");
            return false;
        }
        if (step.Highlight is not { } highlight) return true;
        if (highlight.Type == type && highlight.Data != null && Equals(expected(highlight.Data), input)) return true;
        Log.Info($"[TutorialStepManager] Step {_currentStepIndex} expects {highlight.Type} {highlight.Data?.SlotIndex} {highlight.Data?.BoostId}, got {type} {input}");
        return false;
    }
}
