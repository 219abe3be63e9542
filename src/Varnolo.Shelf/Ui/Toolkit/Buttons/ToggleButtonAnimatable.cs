using Stagix;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Toolkit.Buttons;

/// <summary>A tab that opens its page and deactivates the tabs beside it.</summary>
public sealed class ToggleButtonAnimatable : Stagelet, Page.PageBeginListener
{
    private Button? _button;

    public Clip? ActivateAnimation { get; init; }

    /// <summary>The animation for deactivating the tab. If null, the activation animation is played in reverse.</summary>
    public Clip? DeactivateAnimation { get; init; }
    public Noise? Sound { get; init; }

    /// <summary>The node that contains the other tabs.</summary>
    public required Stagenode ToggleSetParent { get; init; }
    public required Page Page { get; init; }

    // The tab has two looks, one of which is visible. See UpdateLockedState.
    public required Animatable UnlockedAnimatable { get; init; }
    public Animatable? LockedAnimatable { get; init; }

    /// <summary>Whether the unlocked look is animated, rather than the locked one.</summary>
    public bool AnimatesUnlockedLook { get; init; } = true;

    /// <summary>Called when the book starts to turn to the tab's page.</summary>
    public Action? OnSelect { get; set; }
    public Action? OnButtonClick { get; set; }

    /// <summary>Whether the tab is selected, even if the book is still turning to its page.</summary>
    public bool IsChosen { get; private set; }

    private Animatable AnimatedLook => AnimatesUnlockedLook || LockedAnimatable == null ? UnlockedAnimatable : LockedAnimatable;

    private bool IsBookMoving => Page.IsBookInTransition();

    public void Init()
    {
        if (_button != null) return;
        _button = Node.Get<Button>() ?? throw new InvalidOperationException($"[ToggleButtonAnimatable] '{Node.Name}' has no button");
        _button.Clicked += Click;
        Page.AddPageBeginListener(this);
    }

    /// <summary>Selects the tab, and starts the transition to its page. Does nothing if it's already selected or the book is still turning.</summary>
    public void PlayToggle()
    {
        if (IsChosen || IsBookMoving)
        {
            Log.Warning($"[Toggle]- Active: ({IsChosen}) | Transitioning ({IsBookMoving})");
            return;
        }
        IsChosen = true;
        AnimatedLook.PlayForward(ActivateAnimation);
        Sound?.Play();
        Page.GetBook()?.GoToPage(Page);
        OnSelect?.Invoke();
        foreach (var other in ToggleSetParent.AllBelow<ToggleButtonAnimatable>().ToArray())
            if (other != this) other.Deactivate();
    }

    public void Deactivate()
    {
        if (!IsChosen) return;
        IsChosen = false;
        if (DeactivateAnimation != null) AnimatedLook.PlayForward(DeactivateAnimation);
        else AnimatedLook.PlayReverse(ActivateAnimation);
    }

    /// <summary>Whether the tab is selected and its page is completely open.</summary>
    public bool IsActive() => IsChosen && !IsBookMoving;

    /// <summary>Shows the look of an unlocked or a locked tab. Both can be selected.</summary>
    public void UpdateLockedState(bool isUnlocked)
    {
        UnlockedAnimatable.Node.Active = isUnlocked;
        if (LockedAnimatable != null) LockedAnimatable.Node.Active = !isUnlocked;
    }

    public void OnPageBeginStart(Page page) { }

    public void OnPageBeginFinish(Page page) { }

    protected override void Start()
    {
        if (!Page.IsShowing()) return;
        IsChosen = true;
        // The deactivation begins with the look of a selected tab, so playing it in reverse ends with that look.
        if (DeactivateAnimation != null) UnlockedAnimatable.PlayReverse(DeactivateAnimation);
        else UnlockedAnimatable.PlayForward(ActivateAnimation);
    }

    protected override void OnDestroy()
    {
        if (_button == null) return;
        _button.Clicked -= Click;
        Page.RemovePageBeginListener(this);
    }

    private void Click() => OnButtonClick?.Invoke();

    // Other names, which don't say what the two members do.
    public bool IsUnlocked { get => AnimatesUnlockedLook; init => AnimatesUnlockedLook = value; }
    public Action? OnTransitionComplete { get => OnSelect; set => OnSelect = value; }
}
