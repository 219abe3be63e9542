using System.Runtime.CompilerServices;
using Varnolo.Match.Engine;

namespace Varnolo.Tutorial;

/// <summary>
/// Runs the steps of a lesson. A step can ask for a certain pit or boost, and is complete when the player has used it. A step with only text is complete after
/// the next input. Tapping other pits several times ends the lesson.
/// </summary>
public sealed class TutorialStepManager(TutorialMatchModifier? tutorialModifier)
{
    /// <summary>The number of taps on other pits that ends the lesson, because the player seems to know the game.</summary>
    private const int OtherTapsToEnd = 3;

    private static readonly ConditionalWeakTable<TutorialMatchModifier, TutorialStepManager> Managers = [];

    private readonly TutorialStep[] _steps = tutorialModifier?.TutorialSteps ?? [];
    private int _currentStepIndex, _otherTaps;
    private bool _isAdvancing;

    public event Action<TutorialStep>? OnStepCompleted;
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

    public bool ValidateSlotInput(int slotIndex) => Validate(HighlightType.Slot, "slot", slotIndex, static data => data.SlotIndex);

    public bool ValidateBoostInput(string? boostId) => Validate(HighlightType.Boost, "boost", boostId, static data => data.BoostId);

    /// <summary>Completes the current step. Called when a valid input has taken effect.</summary>
    public void ConfirmInput() => ManualAdvanceStep();

    /// <summary>Called when the player taps a valid pit other than the one the step asks for. The third such tap ends the lesson.</summary>
    /// <returns>Whether to play the pit.</returns>
    public bool TryOverride()
    {
        if (++_otherTaps < OtherTapsToEnd) return false;
        CompleteTutorial();
        return true;
    }

    /// <summary>Called when the player has deselected a boost, so that the lesson asks for it again.</summary>
    public void OnBoostDeselected()
    {
        if (_isAdvancing || GetHighlight(_currentStepIndex)?.Type != HighlightType.Slot || GetHighlight(_currentStepIndex - 1)?.Type != HighlightType.Boost)
            return;
        _currentStepIndex--;
        OnStepAdvanced?.Invoke(CurrentStep!);
    }

    /// <summary>Skips steps that aren't valid moves in this turn. Can be called several times.</summary>
    public void BeginTurn(MatchData match)
    {
        if (IsCompleted || _isAdvancing || !match.TryGetLastBoardState(out var board)) return;
        var startIndex = _currentStepIndex;
        // The step's pit is the target of the selected boost, so it needn't be valid for sowing.
        if (GetHighlight(startIndex)?.Type == HighlightType.Slot && GetHighlight(startIndex - 1)?.Type == HighlightType.Boost) return;
        while (GetHighlight(_currentStepIndex) is { } highlight && !CanPlay(highlight)) _currentStepIndex++;
        if (IsCompleted) CompleteTutorial();
        else if (_currentStepIndex != startIndex) OnStepAdvanced?.Invoke(CurrentStep!);

        bool CanPlay(TutorialHighlight highlight)
        {
            var parameters = match.MatchParameters;
            var playerId = parameters.PlayerId;
            var nextHighlight = GetHighlight(_currentStepIndex + 1);
            return highlight switch
            {
                { Type: HighlightType.Slot, Data.SlotIndex: var slot } =>
                    BoardStateOperations.IsSlot(slot) && Sow.CanPlay(board, parameters, new() { PlayerId = playerId, SlotIndex = slot }),
                { Type: HighlightType.Boost, Data.BoostId: { } boost } when nextHighlight is { Type: HighlightType.Slot, Data.SlotIndex: var target } =>
                    BoostMoves.CanPlay(board, match, BoostMoves.Create(boost, playerId, target, parameters)),
                _ => false,
            };
        }
    }

    /// <summary>Completes the current step without checking the input.</summary>
    public void ManualAdvanceStep()
    {
        if (CurrentStep is not { } step || _isAdvancing) return;
        _isAdvancing = true;
        try
        {
            OnStepCompleted?.Invoke(step);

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
    public void Reset()
    {
        _currentStepIndex = 0;
        _otherTaps = 0;
    }

    private TutorialHighlight? GetHighlight(int index) => index >= 0 && index < _steps.Length ? _steps[index].Highlight : null;

    private bool Validate<T>(string type, string name, T input, Func<TutorialHighlightData, T> getExpected)
    {
        if (CurrentStep is not { } step) return true;
        if (_isAdvancing) return Refuse("Ignoring input - not waiting for input during step transition");
        if (step.Highlight is not { } highlight) return true;
        if (highlight.Type != type) return Refuse($"Step {_currentStepIndex} expects {highlight.Type} input, not {name}");
        if (highlight.Data is { } data && Equals(getExpected(data), input)) return true;
        return Refuse($"Invalid {name} input. Expected: {(highlight.Data == null ? null : getExpected(highlight.Data))}, Got: {input}");
    }

    private bool Refuse(string reason)
    {
        OnInputRefused?.Invoke();
        Log.Info($"[TutorialStepManager] {reason}");
        return false;
    }
}
