using Varnolo.Match.Engine;
using Varnolo.Tutorial;

namespace Varnolo.Boards.Hints;

/// <summary>All hints that a match gives on its board. While a lesson points at something, they rest.</summary>
internal sealed class BoardHints
{
    private readonly BoardSkin _board;
    private readonly BoostEligibilityHintSystem _boostEligibilityHints;
    private readonly List<IHintSystem> _hintSystems = [];

    private readonly YNWAHintSystem? _bestMoveHints;
    private Action? _showBestMove;
    private readonly SowablePitHintSystem _sowablePitHints;
    private readonly TutorialStepManager? _lesson;

    public BoardHints(BoardSkin board, IVarnoloCoreService coreService, Func<bool> areStonesMoving)
    {
        _board = board;
        _boostEligibilityHints = new(board.GetSlotAgent, coreService);
        if (coreService.TryGetMatchModifier<CaptureModifier>(MatchModifierType.CaptureMode, out var capture))
            _hintSystems.Add(new CaptureHintSystem(board.GetSlotAgent, capture));
        if (coreService.TryGetMatchModifier<ExtraMoveModifier>(MatchModifierType.ExtraMoveMode, out var extraMove))
            _hintSystems.Add(new ExtraMoveHintSystem(board.GetSlotAgent, extraMove));
        if (coreService.TryGetMatchModifier<YNWAHintModifier>(MatchModifierType.YnwaHint, out var bestMove))
            _hintSystems.Add(_bestMoveHints = new(board.GetSlotAgent, bestMove, coreService, areStonesMoving));
        _hintSystems.Add(_boostEligibilityHints);
        _sowablePitHints = new(board.GetSlotAgent);
        _lesson = TutorialStepManager.For(coreService.LastGameMatchData?.MatchParameters);
    }

    private bool IsLessonPointing => _lesson?.ShouldBlockInput == true;

    /// <param name="playerId">Whose turn begins on this board.</param>
    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        if (IsLessonPointing) return;
        foreach (var hints in _hintSystems) hints.ShowHints(boardState, playerId, matchParameters);
        _showBestMove = () => _bestMoveHints?.ShowHints(boardState, playerId, matchParameters);
    }

    /// <summary>Shows a player who has tapped in vain what can be tapped.</summary>
    public void InviteToSow(BoardStateData boardState, string? playerId, MatchParameters matchParameters)
    {
        if (!_boostEligibilityHints.IsActive && !IsLessonPointing) _sowablePitHints.ShowHints(boardState, playerId, matchParameters);
    }

    /// <summary>The best pit to sow is the worst to burn, so that hint rests while a boost is selected.</summary>
    /// <param name="boostType">Null when no boost is selected any more.</param>
    public void SetActiveBoost(string? boostType)
    {
        _boostEligibilityHints.SetActiveBoost(IsLessonPointing ? null : boostType);
        if (_boostEligibilityHints.IsActive) _bestMoveHints?.ResetHints();
        else _showBestMove?.Invoke();
    }

    /// <summary>The pointer has come to a slot, or has left it.</summary>
    public void PointAt(int slotIndex, bool isThere) => _boostEligibilityHints.PointAt(slotIndex, isThere);

    /// <summary>Takes every mark off the board.</summary>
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
