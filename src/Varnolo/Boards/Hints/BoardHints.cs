using Varnolo.Match.Engine;
using Varnolo.Tutorial;

namespace Varnolo.Boards.Hints;

/// <summary>All hints that a match shows on its board. They pause while a lesson points at something.</summary>
internal sealed class BoardHints
{
    private readonly BoardSkin _board;

    /// <summary>The hints that are shown at the beginning of each turn.</summary>
    private readonly List<IHintSystem> _hintSystems = [];
    private readonly BoostEligibilityHintSystem _boostEligibilityHints;
    private readonly YNWAHintSystem? _bestMoveHints;

    private readonly SowablePitHintSystem _sowablePitHints;
    private readonly TutorialStepManager? _lesson;

    /// <summary>Shows the best-move hint of the current turn again, after it was hidden for a boost.</summary>
    private Action? _showBestMove;

    public BoardHints(BoardSkin board, IVarnoloCoreService coreService, Func<bool> areStonesMoving)
    {
        _board = board;
        _boostEligibilityHints = new(board.GetSlotAgent, coreService);
        if (coreService.TryGetMatchModifier<CaptureModifier>(MatchModifierType.CaptureMode, out var capture))
            _hintSystems.Add(new CaptureHintSystem(board.GetSlotAgent, capture));
        if (coreService.TryGetMatchModifier<ExtraMoveModifier>(MatchModifierType.ExtraMoveMode, out var extraMove))
            _hintSystems.Add(new ExtraMoveHintSystem(board.GetSlotAgent, extraMove));
        if (coreService.TryGetMatchModifier<YNWAHintModifier>(MatchModifierType.YnwaHint, out var bestMove))
        {
            _bestMoveHints = new(board.GetSlotAgent, bestMove, coreService, areStonesMoving);
            _hintSystems.Add(_bestMoveHints);
        }
        _hintSystems.Add(_boostEligibilityHints);
        _sowablePitHints = new(board.GetSlotAgent);
        _lesson = TutorialStepManager.For(coreService.LastGameMatchData?.MatchParameters);
    }

    private bool IsLessonPointing => _lesson?.ShouldBlockInput == true;

    /// <param name="playerId">The player whose turn begins.</param>
    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        if (IsLessonPointing) return;
        foreach (var hints in _hintSystems) hints.ShowHints(boardState, playerId, matchParameters);
        _showBestMove = () => _bestMoveHints?.ShowHints(boardState, playerId, matchParameters);
    }

    /// <summary>Shows which pits can be sown, after a tap that had no effect.</summary>
    public void InviteToSow(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        if (!_boostEligibilityHints.IsActive && !IsLessonPointing) _sowablePitHints.ShowHints(boardState, playerId, matchParameters);
    }

    /// <summary>
    /// Marks the pits where the selected boost can be used. Meanwhile, the best-move hint is hidden, because the best pit to sow is the worst one to burn.
    /// </summary>
    /// <param name="boostType">Null if no boost is selected.</param>
    public void SetActiveBoost(string? boostType)
    {
        _boostEligibilityHints.SetActiveBoost(IsLessonPointing ? null : boostType);
        if (_boostEligibilityHints.IsActive) _bestMoveHints?.ResetHints();
        else _showBestMove?.Invoke();
    }

    /// <summary>Called when the pointer enters or leaves a slot.</summary>
    public void PointAt(int slotIndex, bool hasEntered) => _boostEligibilityHints.PointAt(slotIndex, hasEntered);

    /// <summary>Removes all marks from the board.</summary>
    public void ResetHints()
    {
        _showBestMove = null;
        foreach (var hints in _hintSystems) hints.ResetHints();
        foreach (var slot in _board.Slots)
        {
            slot.ResetHints();
            slot.HideSowTapAnimation();
        }
    }

    public void Update(float seconds)
    {
        foreach (var hints in _hintSystems) hints.Update(seconds);
    }
}
