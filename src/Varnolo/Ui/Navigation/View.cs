using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>The members of a view that its controller uses.</summary>
public interface IView<TEnum> where TEnum : struct, Enum
{
    TEnum ViewType { get; }

    // These two must be set before Init. Later changes have no effect.

    /// <summary>Called when the view has appeared.</summary>
    Action OnTransitionOnCompleted { get; set; }

    /// <summary>Called when the view has disappeared.</summary>
    Action OnTransitionOffCompleted { get; set; }

    bool IsShowing { get; }
    bool IsTransitioning { get; }

    /// <summary>Whether the view should already be visible, but is still waiting for its art to be painted.</summary>
    bool IsBeingPainted => false;

    void Init();
    void SetAnimationClips(Clip? onClip, Clip? offClip);

    void EnterState();
    void UpdateState();
    void ExitState();

    /// <summary>Called when the player presses Escape and the view is in front. Returns whether the view has handled it.</summary>
    bool GoBack();
}

/// <summary>
/// A part of the screen that appears and disappears with an animation. Its
/// content is only active while it can be seen. Its controller must update it.
/// </summary>
public abstract class View : StageletServiceReceiver
{
    /// <summary>A view passes through these phases in a circle. It can turn back in the middle of a transition.</summary>
    private enum Phase { Off, GoingOn, On, GoingOff }

    private Phase _phase;
    private Vector2 _initialPosition;

    /// <summary>Whether the node snaps to whole pixels even while it isn't moving.</summary>
    private bool _snapsAtRest;

    private Clip? _onClip, _offClip;
    private double _shownSince;

    /// <summary>The callbacks that were set before <see cref="Init"/>. Later changes have no effect.</summary>
    private Action _onShown = static () => { }, _onHidden = static () => { };

    /// <summary>Hides the view until it is painted. Set by <see cref="Init"/> if the view has content.</summary>
    protected Curtain? Curtain { get; set; }

    /// <summary>The node that is switched on and off with the view. Without it, only the animation plays.</summary>
    public Stagenode? Content { get; init; }

    /// <summary>The action of the view's button for closing or declining. Escape does the same.</summary>
    public Action? OnDismiss { get; init; }

    /// <summary>
    /// How many seconds the view must be visible before it accepts taps or Escape. Earlier input, such as the second half
    /// of a double click, was meant for the previous view. Null to accept input even while the view appears.
    /// </summary>
    protected float? SecondsToSettle { get; init; }

    /// <summary>Called when the view has appeared. Must be set before <see cref="Init"/>.</summary>
    public Action OnTransitionOnCompleted { get; set; } = static () => { };

    /// <summary>Called when the view has disappeared. Must be set before <see cref="Init"/>.</summary>
    public Action OnTransitionOffCompleted { get; set; } = static () => { };

    /// <summary>Lets a view be listed among nodes when a screen is built. The first conversion builds the view's node.</summary>
    public static implicit operator Stagenode(View view) => view.IsOnNode ? view.Node : view.BuildNode();

    public bool IsShowing => _phase == Phase.On;

    public bool IsTransitioning => _phase is Phase.GoingOn or Phase.GoingOff;

    public bool IsBeingPainted => Curtain is { IsDown: true, IsRunning: true };

    private ClipPlayer? Animation => Node.Get<ClipPlayer>();

    /// <summary>Decides whether the content accepts taps.</summary>
    private Group? ContentGroup => Content?.Get<Group>();

    /// <summary>Whether input could still be meant for the previous view. It is ignored for <see cref="SecondsToSettle"/>.</summary>
    internal bool IgnoresInput
    {
        get
        {
            if (SecondsToSettle == null) return false;
            return _phase != Phase.On || Stage.Clock.UnscaledTime - _shownSince < SecondsToSettle;
        }
    }

    public virtual void Init()
    {
        _initialPosition = Node.AnchoredPosition;
        if (Content != null)
        {
            if (ContentGroup == null) Content.Add<Group>();
            Curtain = Content.Get<Curtain>() ?? Content.Add<Curtain>();
        }
        if (Animation != null && Node.Get<Group>() == null) Node.Add<Group>();
        // Drawing is faster on whole pixels. Popups always snap to them, and other views only while they move.
        var isPopup = this is IView<PopupMenu>;
        _snapsAtRest = isPopup || Node.SnapsToPixels;
        _onShown = OnTransitionOnCompleted;
        _onHidden = OnTransitionOffCompleted;
        CompleteHiding();
    }

    public virtual void SetAnimationClips(Clip? onClip, Clip? offClip)
    {
        _onClip = onClip;
        _offClip = offClip;
    }

    public void EnterState()
    {
        if (_phase == Phase.GoingOn) return;
        SkipTransition();
        if (_phase == Phase.Off) EnableView();
        // If the view must settle first, UpdateState enables input later.
        ContentGroup?.Interactable = SecondsToSettle == null;
        BeginTransition(Phase.GoingOn, _onClip);
    }

    public void ExitState()
    {
        if (_phase == Phase.GoingOff) return;
        SkipTransition();
        var isVisible = _phase == Phase.On;
        if (isVisible) BeginLeaving();
        // A controller waits for the end of the exit animation, so even a hidden view must play it.
        else EnableView();
        // Ignore taps while the view is disappearing.
        ContentGroup?.Interactable = false;
        BeginTransition(Phase.GoingOff, _offClip);
    }

    public void UpdateState()
    {
        if (IsTransitioning)
        {
            // The animation only starts when the view is painted.
            var isAnimationOver = !IsBeingPainted && Animation?.IsPlaying != true;
            if (isAnimationOver) CompleteTransition();
        }
        else if (_phase == Phase.On)
        {
            var hasSettled = !IgnoresInput;
            if (hasSettled) ContentGroup?.Interactable = true;
            UpdateView();
        }
    }

    public virtual bool GoBack()
    {
        if (OnDismiss == null) return false;
        // Even an ignored key press counts as handled. Otherwise the game would offer to quit.
        if (!IgnoresInput) OnDismiss();
        return true;
    }

    /// <summary>Called before the view begins to appear.</summary>
    protected virtual void EnableView()
    {
        if (Content != null) Content.Active = true;
    }

    /// <summary>Called when the view has disappeared.</summary>
    protected virtual void DisableView()
    {
        if (Content != null) Content.Active = false;
    }

    /// <summary>For subclasses that react when a visible view starts to disappear. The view itself does nothing here.</summary>
    protected virtual void BeginLeaving() { }

    /// <summary>Called every frame while the view is fully visible.</summary>
    protected virtual void UpdateView() { }

    /// <summary>Builds a node that fills the screen, with the view's animation and its content.</summary>
    private Stagenode BuildNode()
    {
        var node = new Stagenode(GetType().Name) { new ClipPlayer(), new Group(), this }.Fill();
        if (Content == null) return node;
        // Deactivate the content, so that its components don't wake until the view is shown.
        Content.Active = false;
        node.Add(Content);
        return node;
    }

    /// <summary>Ends a running transition immediately.</summary>
    internal void SkipTransition()
    {
        if (!IsTransitioning) return;
        var clip = _phase == Phase.GoingOn ? _onClip : _offClip;
        if (clip != null) Animation?.Pose(clip, atEnd: true);
        CompleteTransition();
    }

    /// <summary>Plays the animation of a transition, once the view is painted.</summary>
    private void BeginTransition(Phase phase, Clip? clip)
    {
        _phase = phase;
        // Snap to whole pixels, which makes drawing a moving screen several times faster.
        Node.SnapsToPixels = true;
        if (clip == null)
        {
            // The view may have faded out when it last disappeared. No animation fades it in now.
            if (phase == Phase.GoingOn) Node.Get<Group>()?.Alpha = 1;
            return;
        }
        if (!IsBeingPainted)
        {
            Animation?.Play(clip);
            return;
        }
        Curtain!.Raised = () =>
        {
            if (_phase == phase) Animation?.Play(clip);
        };
    }

    private void CompleteTransition()
    {
        Node.SnapsToPixels = _snapsAtRest;
        if (_phase == Phase.GoingOn) CompleteShowing();
        else CompleteHiding();
    }

    private void CompleteShowing()
    {
        _phase = Phase.On;
        _shownSince = Stage.Clock.UnscaledTime;
        _onShown();
    }

    private void CompleteHiding()
    {
        _phase = Phase.Off;
        _onHidden();
        DisableView();
        Node.AnchoredPosition = _initialPosition;
    }
}
