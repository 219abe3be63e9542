using System.Runtime.CompilerServices;
using Varnolo.Match.Engine;

namespace Varnolo.Tutorial;

/// <summary>
/// Walks through the steps of a lesson. A step may ask for one pit or one boost, and is over when that has really been
/// taken; one that only says something is over with the next input. Nobody is held: who insists on another pit plays it.
/// </summary>
public sealed class TutorialStepManager(TutorialMatchModifier? tutorialModifier)
{
    /// <summary>Whoever taps elsewhere so often knows the game.</summary>
    private const int OtherTapsToLeave = 3;

    private static readonly ConditionalWeakTable<TutorialMatchModifier, TutorialStepManager> Managers = [];

    private readonly TutorialStep[] _steps = tutorialModifier?.TutorialSteps ?? [];
    private int _currentStepIndex, _otherTaps;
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

    /// <inheritdoc cref="For(TutorialMatchModifier)"/>
    /// <returns>Null for a match that is no lesson.</returns>
    public static TutorialStepManager? For(MatchParameters? match) =>
        match?.FindModifier(MatchModifierType.Tutorial) is TutorialMatchModifier lesson ? For(lesson) : null;

    public bool ValidateSlotInput(int slotIndex) => Validate(HighlightType.Slot, "slot", slotIndex, static data => data.SlotIndex);

    public bool ValidateBoostInput(string? boostId) => Validate(HighlightType.Boost, "boost", boostId, static data => data.BoostId);

    /// <summary>Tells that a valid input has had its effect.</summary>
    public void ConfirmInput() => ManualAdvanceStep();

    /// <summary>The player has tapped another pit that could be played. The third time that ends the lesson.</summary>
    /// <returns>True when the pit is to be played.</returns>
    public bool Insist()
    {
        if (++_otherTaps < OtherTapsToLeave) return false;
        CompleteTutorial();
        return true;
    }

    /// <summary>A boost was picked and put down again, so it is asked for once more.</summary>
    public void PutDownBoost()
    {
        if (_isAdvancing || GetHighlight(_currentStepIndex)?.Type != HighlightType.Slot || GetHighlight(_currentStepIndex - 1)?.Type != HighlightType.Boost)
            return;
        _currentStepIndex--;
        OnStepAdvanced?.Invoke(CurrentStep!);
    }

    /// <summary>Passes over what the match would refuse now. Everybody who follows the lesson may call it, in any order.</summary>
    public void BeginTurn(MatchData match)
    {
        if (IsCompleted || _isAdvancing || !match.TryGetLastBoardState(out var board)) return;
        var before = _currentStepIndex;
        // A pit that waits for a boost in the hand is no pit to sow.
        if (GetHighlight(before)?.Type == HighlightType.Slot && GetHighlight(before - 1)?.Type == HighlightType.Boost) return;
        while (GetHighlight(_currentStepIndex) is { } highlight && !CanPlay(highlight)) _currentStepIndex++;
        if (IsCompleted) CompleteTutorial();
        else if (_currentStepIndex != before) OnStepAdvanced?.Invoke(CurrentStep!);

        bool CanPlay(TutorialHighlight highlight)
        {
            var parameters = match.MatchParameters;
            var player = match.MatchParameters.PlayerId;
            return highlight switch
            {
                { Type: HighlightType.Slot, Data.SlotIndex: var slot } => BoardStateOperations.IsSlot(slot)
                    && Sow.CanPlay(board, parameters, new() { PlayerId = player, SlotIndex = slot }),
                { Type: HighlightType.Boost, Data.BoostId: { } boost } when GetHighlight(_currentStepIndex
                    + 1) is { Type: HighlightType.Slot, Data.SlotIndex: var target } =>
                    BoostMoves.CanPlay(board, match, BoostMoves.Create(boost, player, target, parameters)),
                _ => false,
            };
        }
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
    public void Reset() => _currentStepIndex = _otherTaps = 0;

    private TutorialHighlight? GetHighlight(int index) => index >= 0 && index < _steps.Length ? _steps[index].Highlight : null;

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
