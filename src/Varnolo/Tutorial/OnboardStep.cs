using Stagix;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Tutorial;

/// <summary>
/// One step of an introduction. A step with a target is complete when the player presses it. Other steps are completed through their <see cref="Onboard"/>.
/// </summary>
public class OnboardStep : Stagelet
{
    /// <summary>How long the target may be hidden before the introduction is aborted, in seconds.</summary>
    private const float Timeout = 3;

    private readonly List<Button> _disabledButtons = [];
    private Stagenode? _shownTarget;

    // What the player must press: either a touchable or a button. The other one is null.
    private MenuTouchable? _touchable;
    private Button? _button;

    /// <summary>When the target was last visible.</summary>
    private double _lastSeen;

    /// <summary>Buttons that steps never disable.</summary>
    public static List<Button> DisableButtonExceptions { get; } = [];

    /// <summary>The node that the step points at. Set by the screen that contains it.</summary>
    public Stagenode? HighlightTarget { get; set; }

    /// <summary>The animation to play at the target, or null for the default hint.</summary>
    public Animatable? Highlighter { get; init; }

    /// <summary>The step's name in analytics.</summary>
    public string OnboardStepName { get; init; } = "";

    /// <summary>The step's number in analytics.</summary>
    public int UniqueOnboardStepNumber { get; init; }

    /// <summary>Whether to report the step to analytics.</summary>
    public bool IsTrackable { get; init; }

    public CombinedText? Explanation { get; init; }

    /// <summary>The page that opens when the step begins.</summary>
    public Page? ActivatePage { get; init; }

    /// <summary>The page that opens when the step is complete, in place of the step's own. The empty page of a popup closes the popup.</summary>
    public Page? DeactivatePage { get; init; }

    public Onboard Onboard =>
        field ??= Node.GetAbove<Onboard>() ?? throw new InvalidOperationException($"[OnboardStep] '{Node.Name}' does not belong to an Onboard");

    public CombinedText? GetExplainText() => Explanation;

    public int GetIndex() => Onboard.Steps.ToList().IndexOf(this);

    public virtual bool IsValidOnboardStep() => true;

    /// <summary>Shows the step and reports it to analytics. If it can't be shown, aborts the introduction.</summary>
    public virtual void DisplayStep()
    {
        var isShown = OnDisplayStep();
        if (isShown && IsTrackable) Onboard.Tracking.Track(() => new TutorialEngagedEvent(OnboardStepName, Onboard.Id, UniqueOnboardStepNumber));
    }

    /// <summary>
    /// Does the work of <see cref="DisplayStep"/>: points at the target and opens the step's page. If the target has no button to press, aborts the
    /// introduction and returns false.
    /// </summary>
    public virtual bool OnDisplayStep()
    {
        if (HighlightTarget is { } target)
        {
            _touchable = target.Get<MenuTouchable>();
            _button = _touchable == null ? GetButton(target) : null;
            if (_touchable == null && _button == null)
            {
                Log.Error($"[OnboardStep] '{target.Name}' has no button to press");
                Onboard.Abort();
                return false;
            }
            PointAt(target);
        }
        if (ActivatePage != null) OpenAtStart(ActivatePage);
        return true;
    }

    public void CompleteStep()
    {
        Leave();
        if (DeactivatePage is { } pageAfterStep) OpenAtEnd(pageAfterStep);
        Onboard.OnStepCompleted();
    }

    /// <summary>
    /// Returns the button that the player must press: the first one on the page that the step opens or, if there is none, the one at the target.
    /// </summary>
    public virtual Button? GetButton(Stagenode target) => ActivatePage?.Node.GetBelow<Button>() ?? target.GetBelow<Button>(onlyActive: false);

    /// <summary>Reverts everything that showing the step has changed.</summary>
    protected internal virtual void Leave()
    {
        if (_shownTarget is not { } target) return;
        _shownTarget = null;
        Onboard.OnboardingManager.TriggerUnHighlightListeners(target);
        Listen(isOn: false);
        foreach (var button in _disabledButtons) button.Enabled = true;
        _disabledButtons.Clear();
    }

    // Aborts if the target is destroyed, or hidden for too long because the player has left the screen.
    protected override void Update()
    {
        if (_shownTarget == null) return;
        if (_shownTarget.ActiveInTree) _lastSeen = Stage.Clock.UnscaledTime;
        else if (_shownTarget.IsDestroyed || Stage.Clock.UnscaledTime - _lastSeen > Timeout) Onboard.Abort();
    }

    /// <summary>Opens a page. If it's the content of a popup, this also shows the popup's backdrop.</summary>
    private static void OpenAtStart(Page page)
    {
        if (page.GetBook() is PopupBook popup && popup.GetPopupPage() == page) popup.Popup();
        else page.GoTo();
    }

    /// <summary>Opens a page. If it's the empty page of a popup, this also hides the popup's backdrop.</summary>
    private static void OpenAtEnd(Page page)
    {
        if (page.Book is PopupBook popup && popup.GetNothingPage() == page) popup.Hide();
        else page.GoTo();
    }

    /// <summary>Points at the target until the player presses its button. <see cref="Leave"/> reverts this.</summary>
    private void PointAt(Stagenode target)
    {
        Listen(isOn: true);
        DisableButtons(_button);
        _shownTarget = target;
        _lastSeen = Stage.Clock.UnscaledTime;
        Onboard.OnboardingManager.TriggerHighlightListeners(target, Highlighter);
    }

    private void Listen(bool isOn)
    {
        if (isOn)
        {
            _touchable?.ButtonAction += CompleteStep;
            _button?.Clicked += CompleteStep;
        }
        else
        {
            _touchable?.ButtonAction -= CompleteStep;
            _button?.Clicked -= CompleteStep;
        }
    }

    private void DisableButtons(Button? targetButton)
    {
        if (!Onboard.DisableOtherButtons || Onboard.OnboardingManager.GameUI is not { } screens) return;
        var otherButtons = screens.AllBelow<Button>().Where(button => button.Enabled && button != targetButton && !DisableButtonExceptions.Contains(button));
        _disabledButtons.AddRange(otherButtons);
        foreach (var button in _disabledButtons) button.Enabled = false;
    }
}
