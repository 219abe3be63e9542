using Stagix;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Engine;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>
/// The text of a tutorial on the older board, and the hand that shows what to tap. The player can still do anything else.
/// </summary>
internal sealed class ExplanationDisplay
{
    /// <summary>Draws the hand in front of the marks on the board.</summary>
    private const int HandOrder = 2;

    private readonly BoardAnimator _animator;
    private readonly GuidingHand _hand = new();
    private readonly Stagenode _continuePanel;

    public ExplanationDisplay(BoardAnimator animator)
    {
        _animator = animator;
        _continuePanel = new Stagenode("Anywhere") { new FillsWindow(), new Button(OnTapNext) { Springs = false } };
        _continuePanel.Active = false;
        _hand.Build().Order = HandOrder;
    }

    /// <summary>Raised when the player taps to continue after reading.</summary>
    public event Action? Continued;

    /// <summary>Hides the explanation while something covers the board.</summary>
    public bool IsCovered { set => _hand.Node.Active = !value; }

    public Stagenode Build() => new("Explanation") { new FillsWindow(), _continuePanel, _hand.Node };

    /// <param name="trail">The slots that the stones go to, as numbered on the screen.</param>
    /// <param name="waitsForTap">Whether the explanation stays until the player taps anywhere.</param>
    public void ShowStepExplanation(CombinedText text, Stagenode? target, IEnumerable<int> trail, bool waitsForTap = false)
    {
        if (target == null) _hand.Hide();
        else _hand.PointAt(target, trail.Distinct().Select(slot => _animator.Skin.GetSlotAgent(slot).Node));
        // Show the text over the opponent's store, so that it doesn't cover the player's pits.
        _hand.Say(text, _animator.Skin.GetSlotAgent(BoardStateData.OpponentStore).Node);
        _continuePanel.Active = waitsForTap;
    }

    /// <param name="isDone">Whether the player has done what was explained. If so, a sound confirms it.</param>
    public void HideExplanation(bool isDone = false)
    {
        _continuePanel.Active = false;
        if (isDone) _hand.ConfirmTap();
        else _hand.Hide();
    }

    private void OnTapNext() => Continued?.Invoke();
}
