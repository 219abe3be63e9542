using Stagix;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Engine;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>What a tutorial on the older board says, and the hand that shows what to tap. Nothing is locked meanwhile.</summary>
internal sealed class ExplanationDisplay
{
    /// <summary>Of the marks on the board.</summary>
    private const int InFront = 2;

    private readonly BoardShow _show;
    private readonly GuidingHand _hand = new();
    private readonly Stagenode _continuePanel;

    public ExplanationDisplay(BoardShow show)
    {
        _show = show;
        _continuePanel = new Stagenode("Anywhere") { new FillsWindow(), new Button(OnTapNext) { Springs = false } };
        _continuePanel.Active = false;
        ((Stagenode)_hand).Order = InFront;
    }

    /// <summary>The player has read what waits for him.</summary>
    public event Action? Continued;

    /// <summary>It is away while something lies in front of the board.</summary>
    public bool IsCovered { set => _hand.Node.Active = !value; }

    public Stagenode Build() => new("Explanation") { new FillsWindow(), _continuePanel, (Stagenode)_hand };

    /// <param name="trail">Where the stones go from there, as the slots are seen.</param>
    /// <param name="waits">Until the player taps anywhere.</param>
    public void ShowStepExplanation(CombinedText words, Stagenode? target, IEnumerable<int> trail, bool waits = false)
    {
        if (target == null) _hand.Leave();
        else _hand.PointAt(target, trail.Distinct().Select(slot => _show.Skin.GetSlotAgent(slot).Node));
        // Nobody taps there, and nobody's own pits are covered.
        _hand.Say(words, _show.Skin.GetSlotAgent(BoardStateData.OpponentStore).Node);
        _continuePanel.Active = waits;
    }

    /// <param name="isDone">The player has done it, which is a reason for a note.</param>
    public void HideExplanation(bool isDone = false)
    {
        _continuePanel.Active = false;
        if (isDone) _hand.Answer();
        else _hand.Leave();
    }

    private void OnTapNext() => Continued?.Invoke();
}
