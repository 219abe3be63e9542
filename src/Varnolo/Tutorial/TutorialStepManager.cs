using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Tutorial;

/// <summary>
/// Runs the steps of a lesson. A step can ask for a certain pit or boost, and is complete when the player has used it. A step with only text is complete after
/// the next input.
/// </summary>
public sealed class TutorialStepManager(TutorialMatchModifier? tutorialModifier)
{
    private static readonly ConditionalWeakTable<TutorialMatchModifier, TutorialStepManager> Managers = [];

    private readonly TutorialStep[] _steps = tutorialModifier?.TutorialSteps ?? [];
    private int _currentStepIndex;
    private bool _isAdvancing;

    public event Action<TutorialStep>? OnStepCompleted;

    /// <summary>Raised when another step begins. It can also be the previous one, if the player has deselected a boost.</summary>
    public event Action<TutorialStep>? OnStepAdvanced;
    public event Action? OnTutorialCompleted;

    /// <summary>Raised when the player taps something other than what the step asks for.</summary>
    public event Action? OnInputRefused;

    public TutorialStep? CurrentStep => IsCompleted ? null : _steps[_currentStepIndex];

    public bool IsActive => !IsCompleted;

    public bool IsCompleted => _currentStepIndex >= _steps.Length;

    /// <summary>Whether the current step only accepts the pit or boost that it asks for.</summary>
    public bool ShouldBlockInput => CurrentStep?.Highlight != null;

    public string? ExpectedInputType => CurrentStep?.Highlight?.Type;

    /// <summary>Returns the manager for a match's lesson. All classes that take part in the lesson share it.</summary>
    public static TutorialStepManager For(TutorialMatchModifier modifier) => Managers.GetValue(modifier, static modifier => new(modifier));

    /// <inheritdoc cref="For(TutorialMatchModifier)"/>
    /// <returns>Null if the match has no lesson.</returns>
    public static TutorialStepManager? For(MatchParameters? match) =>
        match?.FindModifier(MatchModifierType.Tutorial) is TutorialMatchModifier lesson ? For(lesson) : null;

    /// <summary>Whether the current step accepts a tap on this pit. If not, raises <see cref="OnInputRefused"/>.</summary>
    public bool ValidateSlotInput(int slotIndex) => Validate<int?>(HighlightType.Slot, "slot", slotIndex, expected: CurrentStep?.Highlight?.Data?.SlotIndex);

    /// <summary>Whether the current step accepts this boost. If not, raises <see cref="OnInputRefused"/>.</summary>
    public bool ValidateBoostInput(string? boostId) => Validate(HighlightType.Boost, "boost", boostId, expected: CurrentStep?.Highlight?.Data?.BoostId);

    /// <summary>Called when the player has deselected a boost, so that the lesson asks for it again.</summary>
    public void OnBoostDeselected()
    {
        if (_isAdvancing || !IsChoosingBoostTarget) return;
        _currentStepIndex--;
        OnStepAdvanced?.Invoke(CurrentStep!);
    }

    /// <summary>Skips steps that aren't valid moves in this turn. Can be called several times.</summary>
    public void BeginTurn(MatchData match)
    {
        if (IsCompleted || _isAdvancing || !match.TryGetLastBoardState(out var board)) return;
        // The pit of a boost's target needn't be valid for sowing.
        if (IsChoosingBoostTarget) return;
        var startIndex = _currentStepIndex;
        while (CurrentStep?.Highlight != null && !CanPlayCurrentStep(match, board)) _currentStepIndex++;
        if (IsCompleted) CompleteTutorial();
        else if (_currentStepIndex != startIndex) OnStepAdvanced?.Invoke(CurrentStep!);
    }

    /// <summary>Completes the current step. Called when an input that has already been validated takes effect.</summary>
    public void ManualAdvanceStep()
    {
        if (CurrentStep is not { } step || _isAdvancing) return;
        _isAdvancing = true;
        try
        {
            // If a handler fails, the lesson must still go on. Otherwise it would wait for the same step forever.
            OnStepCompleted.Raise(step, nameof(TutorialStepManager));

            // A handler may have ended the lesson.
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

    /// <summary>Ends the lesson. From now on, all inputs are accepted.</summary>
    public void CompleteTutorial()
    {
        Log.Info("[TutorialStepManager] Tutorial completed!");
        _currentStepIndex = _steps.Length;
        OnTutorialCompleted?.Invoke();
    }

    /// <summary>Restarts the lesson.</summary>
    public void Reset() => _currentStepIndex = 0;

    /// <summary>Whether the player has selected a boost, and the current step asks for the pit to use it on.</summary>
    private bool IsChoosingBoostTarget =>
        GetHighlight(_currentStepIndex)?.Type == HighlightType.Slot && GetHighlight(_currentStepIndex - 1)?.Type == HighlightType.Boost;

    private TutorialHighlight? GetHighlight(int index) => index >= 0 && index < _steps.Length ? _steps[index].Highlight : null;

    /// <summary>Whether the pit or boost that the current step asks for is a valid move on this board.</summary>
    private bool CanPlayCurrentStep(MatchData match, BoardStateData board)
    {
        var parameters = match.MatchParameters;
        var playerId = parameters.PlayerId;
        switch (CurrentStep?.Highlight)
        {
            case { Type: HighlightType.Slot, Data: { } data }:
                return BoardStateOperations.IsSlot(data.SlotIndex) && Sow.CanPlay(board, parameters, new() { PlayerId = playerId, SlotIndex = data.SlotIndex });
            case { Type: HighlightType.Boost, Data.BoostId: { } boost }:
                // The next step asks for the boost's target.
                if (GetHighlight(_currentStepIndex + 1) is not { Type: HighlightType.Slot, Data: { } target }) return false;
                return BoostMoves.CanPlay(board, match, BoostMoves.Create(boost, playerId, target.SlotIndex, parameters));
            default:
                return false;
        }
    }

    private bool Validate<T>(string type, string name, T input, T expected)
    {
        if (CurrentStep is not { } step) return true;
        if (_isAdvancing) return Refuse("Ignoring input - not waiting for input during step transition");
        if (step.Highlight is not { } highlight) return true;
        if (highlight.Type != type) return Refuse($"Step {_currentStepIndex} expects {highlight.Type} input, not {name}");
        if (highlight.Data != null && Equals(expected, input)) return true;
        return Refuse($"Invalid {name} input. Expected: {expected}, Got: {input}");
    }

    private bool Refuse(string reason)
    {
        OnInputRefused?.Invoke();
        Log.Info($"[TutorialStepManager] {reason}");
        return false;
    }
}
