using Stagix;
using Varnolo.Tracking.Events;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Tutorial;

/// <summary>
/// One thing that a newcomer is shown. With something to point at it is over when that is pressed; else whoever knows
/// tells its <see cref="Onboard"/>.
/// </summary>
public class OnboardStep : Stagelet
{
    /// <summary>How long the screen may take to show what is meant.</summary>
    private const float Patience = 3;

    private readonly List<Button> _disabledButtons = [];
    private MenuTouchable? _touchable;
    private Button? _button;
    private Stagenode? _shown;
    private double _lastSeen;

    /// <summary>Buttons that no step may lock.</summary>
    public static List<Button> DisableButtonExceptions { get; } = [];

    /// <summary>What it points at. The screen that has it sets it.</summary>
    public Stagenode? HighlightTarget { get; set; }

    /// <summary>Plays at the target in place of the usual sign.</summary>
    public Animatable? Highlighter { get; init; }

    /// <summary>Its name and number in reports, if it is reported at all.</summary>
    public string OnboardStepName { get; init; } = "";

    /// <inheritdoc cref="OnboardStepName"/>
    public int UniqueOnboardStepNumber { get; init; }

    /// <inheritdoc cref="OnboardStepName"/>
    public bool IsTrackable { get; init; }

    public CombinedText? Explanation { get; init; }

    /// <summary>Opens when the step begins.</summary>
    public Page? ActivatePage { get; init; }

    /// <summary>Opens when the step is over; of a popup, the empty page closes it.</summary>
    public Page? DeactivatePage { get; init; }

    public Onboard Onboard => field ??= Node.GetAbove<Onboard>() ?? throw new InvalidOperationException($"[OnboardStep] '{Node.Name}' belongs to no Onboard");

    public CombinedText? GetExplainText() => Explanation;

    public int GetIndex() => Onboard.Steps.ToList().IndexOf(this);

    public virtual bool IsValidOnboardStep() => true;

    public virtual void DisplayStep()
    {
        OnDisplayStep();
        if (IsTrackable) Onboard.Tracking.Track(() => new TutorialEngagedEvent(OnboardStepName, Onboard.Id, UniqueOnboardStepNumber));
    }

    public virtual void OnDisplayStep()
    {
        if (HighlightTarget is { } target)
        {
            _touchable = target.Get<MenuTouchable>();
            _button = _touchable == null ? GetButton(target) : null;
            if (_touchable == null && _button == null)
            {
                Log.Error($"[OnboardStep] '{target.Name}' can't be pressed");
                Onboard.Abort();
                return;
            }
            Listen(isOn: true);
            DisableButtons(_button);
            _shown = target;
            _lastSeen = Stage.Clock.UnscaledTime;
            Onboard.OnboardingManager.TriggerHighlightListeners(target, Highlighter);
        }
        if (ActivatePage is not { } page) return;
        if (page.Book is PopupBook popup && popup.GetPopupPage() == page) popup.Popup();
        else page.GoTo();
    }

    public void CompleteStep()
    {
        Leave();
        if (DeactivatePage is { Book: PopupBook popup, Node.Name: "Nothing" }) popup.Hide();
        else DeactivatePage?.GoTo();
        Onboard.OnStepCompleted();
    }

    /// <summary>What is pressed when the target is meant.</summary>
    public virtual Button? GetButton(Stagenode target) => ActivatePage?.Node.GetBelow<Button>() ?? target.GetBelow<Button>(onlyActive: false);

    /// <summary>Undoes what showing the step has done.</summary>
    protected internal virtual void Leave()
    {
        if (_shown is not { } target) return;
        _shown = null;
        Onboard.OnboardingManager.TriggerUnHighlightListeners(target);
        Listen(isOn: false);
        foreach (var button in _disabledButtons) button.Enabled = true;
        _disabledButtons.Clear();
    }

    // The player may have gone elsewhere, or the screen no longer has what is meant.
    protected override void Update()
    {
        if (_shown == null) return;
        if (_shown.ActiveInTree) _lastSeen = Stage.Clock.UnscaledTime;
        else if (_shown.IsDestroyed || Stage.Clock.UnscaledTime - _lastSeen > Patience) Onboard.Abort();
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

    private void DisableButtons(Button? wanted)
    {
        if (!Onboard.DisableOtherButtons || Onboard.OnboardingManager.GameUI is not { } screens) return;
        foreach (var button in screens.AllBelow<Button>()
            .Where(button => button.Enabled && button != wanted && !DisableButtonExceptions.Contains(button))
            .ToArray())
        {
            button.Enabled = false;
            _disabledButtons.Add(button);
        }
    }
}

/// <summary>Something that a step does to what it points at.</summary>
public abstract class OnboardAction : Stagelet
{
    public abstract void Act(Stagenode target);
}
