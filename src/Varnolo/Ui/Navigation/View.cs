using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A view as the one who switches views sees it.</summary>
public interface IView<TEnum> where TEnum : struct, Enum
{
    TEnum ViewType { get; }

    /// <summary>Set these before <see cref="Init"/>; it keeps what it finds.</summary>
    Action OnTransitionOnCompleted { get; set; }
    Action OnTransitionOffCompleted { get; set; }

    bool IsShowing { get; }
    bool IsTransitioning { get; }

    /// <summary>It has been asked for, and comes once its art is there.</summary>
    bool IsBeingPainted => false;

    void Init();
    void SetAnimationClips(Clip? onClip, Clip? offClip);

    void EnterState();
    void UpdateState();
    void ExitState();

    /// <summary>Answers Escape while the view is in front, and whether it had an answer.</summary>
    bool GoBack();
}

/// <summary>
/// A piece of the screen that comes and goes with a motion. Its content is only active while any of it can be seen.
/// It moves on when it is updated, never by itself.
/// </summary>
public abstract class View : StageletServiceReceiver
{
    private enum Phase { Off, GoingOn, On, GoingOff }

    private Phase _phase;
    private ClipPlayer? _animation;
    private Group? _input;
    private Vector2 _initialPosition;
    private bool _glidesOnPixels;
    private Clip? _onClip, _offClip;
    private double _standsSince;
    private Action _wentOn = static () => { }, _wentOff = static () => { };

    /// <summary>Hides the view until it is painted. One with content has it there.</summary>
    protected Curtain? Curtain { get; set; }

    /// <summary>What is switched on and off; without it, nothing but the motion happens.</summary>
    public Stagenode? Content { get; init; }

    /// <summary>What the view's own button for leaving or refusing does: Escape does it too.</summary>
    public Action? WayOut { get; init; }

    /// <summary>
    /// So long the view stands there before it takes a tap or Escape: an earlier one was meant for what lay there before,
    /// as the second one of a double click. Null for one that takes them while it still comes.
    /// </summary>
    protected float? SecondsToSettle { get; init; }

    public Action OnTransitionOnCompleted { get; set; } = static () => { };
    public Action OnTransitionOffCompleted { get; set; } = static () => { };

    /// <summary>A view that stands on no node yet gets one as large as the screen, with what moves it and its content.</summary>
    public static implicit operator Stagenode(View view)
    {
        if (view.IsOnNode) return view.Node;
        var node = new Stagenode(view.GetType().Name) { new ClipPlayer(), new Group(), view }.Fill();
        if (view.Content == null) return node;
        // Until the view is shown, nothing in it even wakes.
        view.Content.Active = false;
        node.Add(view.Content);
        return node;
    }

    public bool IsShowing => _phase == Phase.On;

    public bool IsTransitioning => _phase is Phase.GoingOn or Phase.GoingOff;

    private bool IsSettling => SecondsToSettle is { } seconds && (_phase != Phase.On || Stage.Clock.UnscaledTime - _standsSince < seconds);

    public virtual void Init()
    {
        _animation = Node.Get<ClipPlayer>();
        _initialPosition = Node.AnchoredPosition;
        if (Content != null)
        {
            _input = Content.Get<Group>() ?? Content.Add<Group>();
            Curtain = Content.Get<Curtain>() ?? Content.Add<Curtain>();
        }
        if (_animation != null && Node.Get<Group>() == null) Node.Add<Group>();
        _glidesOnPixels = Node.GlidesOnPixels || this is IView<PopupMenu>;
        _wentOn = OnTransitionOnCompleted;
        _wentOff = OnTransitionOffCompleted;
        BeOff();
    }

    public virtual void SetAnimationClips(Clip? onClip, Clip? offClip)
    {
        _onClip = onClip;
        _offClip = offClip;
    }

    public void EnterState()
    {
        if (_phase == Phase.GoingOn) return;
        Interupt();
        if (_phase == Phase.Off) EnableView();
        if (_input != null) _input.Interactable = SecondsToSettle == null;
        Begin(Phase.GoingOn, _onClip);
    }

    public void ExitState()
    {
        if (_phase == Phase.GoingOff) return;
        Interupt();
        if (_phase == Phase.Off) EnableView();
        else BeginLeaving();
        // Taps meant for a screen that is leaving go nowhere.
        if (_input != null) _input.Interactable = false;
        Begin(Phase.GoingOff, _offClip);
    }

    public void UpdateState()
    {
        if (_phase == Phase.On)
        {
            if (!IsSettling) _input?.Interactable = true;
            UpdateView();
        }
        else if (IsTransitioning && !IsBeingPainted && _animation?.IsPlaying != true) Complete();
    }

    public virtual bool GoBack()
    {
        if (WayOut == null) return false;
        if (!IsSettling) WayOut();
        return true;
    }

    public bool IsBeingPainted => Curtain is { IsDown: true, IsRunning: true };

    /// <summary>Ends a running transition at once, as if it had played.</summary>
    public void Interupt()
    {
        if (!IsTransitioning) return;
        if (_animation != null && (_phase == Phase.GoingOn ? _onClip : _offClip) is { } clip) _animation.Pose(clip, atEnd: true);
        Complete();
    }

    protected virtual void EnableView()
    {
        if (Content != null) Content.Active = true;
    }

    protected virtual void DisableView()
    {
        if (Content != null) Content.Active = false;
    }

    /// <summary>The view has been seen and is about to go.</summary>
    protected virtual void BeginLeaving() { }

    /// <summary>What the view does in every frame while it is fully on.</summary>
    protected virtual void UpdateView() { }

    private void Begin(Phase phase, Clip? clip)
    {
        _phase = phase;
        // A whole screen that moves at once is painted several times as fast when nothing lies between pixels.
        Node.GlidesOnPixels = true;
        if (clip == null) return;
        if (!IsBeingPainted) _animation?.Play(clip);
        else Curtain!.Raised = () =>
        {
            if (_phase == phase) _animation?.Play(clip);
        };
    }

    private void Complete()
    {
        Node.GlidesOnPixels = _glidesOnPixels;
        if (_phase == Phase.GoingOff) BeOff();
        else
        {
            _phase = Phase.On;
            _standsSince = Stage.Clock.UnscaledTime;
            _wentOn();
        }
    }

    private void BeOff()
    {
        _phase = Phase.Off;
        _wentOff();
        DisableView();
        Node.AnchoredPosition = _initialPosition;
    }
}
