using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tutorial;

/// <summary>Shows a hand that points at the pit or boost that a lesson asks for. The hand is hidden while something covers the board.</summary>
internal sealed partial class InGameTutorialController : StageletServiceReceiver, IInGameTutorialUIHandler
{
    private readonly GuidingHand _hand = new();
    private CombinedText? _text;

    [Injected] private partial ITutorialUIElementRegistry TutorialUIRegistry { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial TutorialService TutorialService { get; }

    public void Initialize() => TutorialService.SetInGameUIHandler(this);

    public void ShowTutorialOverlay() => _hand.Reset();

    public void HideTutorialOverlay(bool isCompleted)
    {
        if (isCompleted) _hand.ConfirmTap();
        else _hand.Hide();
    }

    public void UpdateTutorialDisplay(TutorialStep step)
    {
        PointAt(step.Highlight);
        UpdateText(step.Text);
        // The text appears over the opponent's store, like the banners, so that the player's own pits stay visible.
        _hand.Say(_text, FindElement($"{BoardStateData.OpponentStore}"));
    }

    public void ShowWrongInputFeedback() => _hand.Shake();

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_hand.Build());
    }

    protected override void Update() => _hand.Node.Active = UIService.CurrentPopup == PopupMenu.None && !BoardGameService.IsPaused;

    /// <summary>Points at the pit or boost that a step asks for, or hides the hand if there is none.</summary>
    private void PointAt(TutorialHighlight? highlight)
    {
        if (highlight == null)
        {
            _hand.Hide();
            return;
        }
        if (FindTarget(highlight) is not { } target)
        {
            Log.Warning("[InGameTutorialController] Could not find UI element for highlight: "
                + $"{highlight.Type} - {highlight.Data?.SlotIndex ?? -1}{highlight.Data?.BoostId}");
            _hand.Hide();
            return;
        }
        _hand.PointAt(target, FindTrail(highlight).Select(slot => FindElement($"{slot}")).OfType<Stagenode>());
    }

    private void UpdateText(TutorialText? text)
    {
        var paragraphs = new[] { text?.Title, text?.Body }.Where(static paragraph => !string.IsNullOrEmpty(paragraph));
        CombinedText[] lines = [.. paragraphs.Select(static paragraph => CombinedText.FromTable(paragraph))];
        if (lines.Length > 0) _text = CombinedText.Lines(lines);
        // The text for a boost stays until the boost has been played.
        else if (BoardGameService.SelectedBoost == null) _text = null;
    }

    private Stagenode? FindTarget(TutorialHighlight highlight)
    {
        var key = highlight switch
        {
            { Type: HighlightType.Slot, Data: { } data } => $"{data.SlotIndex}",
            { Type: HighlightType.Boost, Data.BoostId: { Length: > 0 } boost } => boost,
            _ => null,
        };
        return key == null ? null : FindElement(key);
    }

    private Stagenode? FindElement(string key)
    {
        try
        {
            return TutorialUIRegistry.TryGetElement(key, out var element) ? element : null;
        }
        catch (InvalidOperationException exception)
        {
            // The element may have been destroyed together with its board.
            Log.Warning(exception.Message);
            return null;
        }
    }

    /// <summary>Returns the slots that tapping the highlighted pit would change, in the order in which stones reach them.</summary>
    private IEnumerable<int> FindTrail(TutorialHighlight highlight)
    {
        if (highlight.Type != HighlightType.Slot || highlight.Data == null) return [];
        var match = BoardGameService.VarnoloCoreService?.LastGameMatchData;
        if (match == null || !match.TryGetLastBoardState(out var board)) return [];
        return LessonTrail.Find(board, match.MatchParameters, highlight.Data.SlotIndex, BoardGameService.SelectedBoost);
    }
}

/// <summary>Finds the slots that the stones from a tapped pit land in.</summary>
internal static class LessonTrail
{
    /// <param name="boost">The boost that the tap would use, or null for a normal move.</param>
    public static IReadOnlyList<int> Find(BoardStateData board, MatchParameters match, int slot, string? boost)
    {
        var side = BoardStateOperations.GetBoardSideForPlayer(match.PlayerId, match);
        return boost switch
        {
            null => FindSownSlots(board, match, slot, side),
            BoostType.Swap => [BoardStateOperations.GetOppositeSlotIndex(slot)],
            BoostType.BackOne => [SlotOperations.GetPreviousValidSlot(board, slot)],
            BoostType.TakeOne => [BoardStateOperations.GetStoreSlotIndex(side)],
            _ => [],
        };
    }

    /// <summary>Returns the slots that get a stone, and those that stones move between if the move ends with a capture.</summary>
    private static IReadOnlyList<int> FindSownSlots(BoardStateData board, MatchParameters match, int slot, string side)
    {
        List<int> trail = [];
        var count = board.Slots[slot].StoneCount;
        var position = slot;
        for (var i = 0; i < count; i++)
        {
            position = BoardStateOperations.GetNextSownSlot(board, position, side);
            trail.Add(position);
        }
        var move = new SowMoveData { PlayerId = match.PlayerId, SlotIndex = slot };
        var isCapture = match.FindModifier(MatchModifierType.CaptureMode) != null
            && CaptureOperations.WillSowMoveResultInCapture(board, move, match.PlayerId, match);
        if (isCapture) trail.AddRange([BoardStateOperations.GetOppositeSlotIndex(position), BoardStateOperations.GetStoreSlotIndex(side)]);
        return [.. trail.Distinct()];
    }
}
