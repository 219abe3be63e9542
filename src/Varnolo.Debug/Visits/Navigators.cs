using System.Numerics;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Qa;

namespace Varnolo.Debug.Visits;

/// <summary>Notified of every player action that a <see cref="Navigator"/> recognises.</summary>
internal interface INavigationActionListener
{
    /// <param name="screenState">What the game showed when the action began, or null to use what it shows now.</param>
    void OnExecutedNavigation(NavigationAction action, ScreenState? screenState = null);
}

/// <summary>Converts the player's input to actions of one kind while a session is recorded.</summary>
internal abstract class Navigator
{
    private INavigationActionListener? _listener;

    /// <summary>Whether recording is paused, because elements are being selected for a check.</summary>
    public static bool IsSuspended { get; set; }

    public static Navigator[] MakeAll() => [new ButtonNavigator(), new ScrollNavigator(), new KeyNavigator(), new QANavigator()];

    protected static Stage Stage => Stage.Current;

    public void StartListeningAndRecording(INavigationActionListener listener)
    {
        _listener = listener;
        OnStartListeningAndRecording();
    }

    public void StopListeningAndRecording()
    {
        OnStopListeningAndRecording();
        _listener = null;
    }

    /// <summary>Called for all input before the game handles it.</summary>
    public virtual void OnReport(in InputReport report) { }

    public virtual void Update() { }

    protected virtual void OnStartListeningAndRecording() { }

    protected virtual void OnStopListeningAndRecording() { }

    protected void RegisterAction(NavigationAction action, ScreenState? screenState = null)
    {
        if (!IsSuspended) _listener?.OnExecutedNavigation(action, screenState);
    }
}

/// <summary>
/// Records presses and drags. A tap on a pit is only recorded when it results in a move, because the board may queue or refuse it.
/// </summary>
internal sealed class ButtonNavigator : Navigator
{
    private const float LongPress = .4f, MinDrag = 20;

    /// <summary>What the player is pressing. It's recorded when they release it, because only then is it clear what they do with it.</summary>
    private Press? _press;

    /// <summary>The pit that was tapped last, unless the tap has been recorded or cancelled.</summary>
    private int? _tappedPit;
    private int _moveCount;

    /// <param name="Place">The position within the element's rectangle, from 0 to 1.</param>
    /// <param name="Start">The position on the stage.</param>
    /// <param name="CanDrag">Whether a drag from here moves something other than a list.</param>
    /// <param name="StopsList">Whether the press only stops a list that is scrolling fast.</param>
    private sealed record Press(
        Stagenode Node, Element Element, Vector2 Place, Vector2 Start, double Time, ScreenState ScreenState, bool CanDrag, bool StopsList)
    {
        /// <summary>The pointer's movement since the press, in pixels.</summary>
        public List<(float Time, Vector2 Offset)> Path { get; } = [];
    }

    public override void OnReport(in InputReport report)
    {
        if (report.Pointer != 0) return;
        switch (report.Kind)
        {
            case InputKind.Press:
                Begin(report.Position);
                break;
            case InputKind.Move when _press != null:
                var time = (float)(Stage.Clock.Time - _press.Time);
                _press.Path.Add((time, (report.Position - _press.Start) * Canvas.PixelsPerUnit));
                break;
            case InputKind.Release:
                if (_press != null) RecordPress(_press);
                _press = null;
                break;
            // The press has ended without a click.
            case InputKind.LetGo:
                _press = null;
                break;
        }
    }

    public override void Update()
    {
        var moves = OwnMoves.Count;
        if (moves > _moveCount) RecordTappedPit();
        _moveCount = moves;
    }

    /// <summary>Records the last tap on a pit if it has resulted in the player's latest move: a sow from that pit, or a boost.</summary>
    private void RecordTappedPit()
    {
        var move = OwnMoves.Last;
        if (move == null || _tappedPit == null) return;
        var isBoost = move.Slot == null;
        if (!isBoost && move.Slot != _tappedPit) return;
        RegisterAction(new PitNavigationAction(_tappedPit.Value), new ScreenState(ScreenState.Now.Screen, move.BoardBefore));
        _tappedPit = null;
    }

    protected override void OnStartListeningAndRecording() => _moveCount = OwnMoves.Count;

    private void Begin(Vector2 position)
    {
        _press = null;
        var hit = Stage.Input.FindTarget(position);
        var dragged = FindDragTarget(hit);
        var pressed = Element.FindPressTarget(hit) ?? dragged;
        if (pressed == null) return;
        if (pressed.Get<SlotAgent>() is { } pit)
        {
            OnPitTapped(pit.SlotIndex);
            return;
        }
        var list = hit?.GetAbove<ScrollView>();
        _press = new Press(
            pressed,
            Element.Of(pressed),
            Place: Element.ToFraction(pressed, position),
            Start: position,
            Stage.Clock.Time,
            ScreenState.Now,
            CanDrag: dragged != null,
            StopsList: list != null && list.Velocity.Length() > ScrollView.FastGlide);
    }

    private void OnPitTapped(int slot)
    {
        // A second tap on the same pit cancels a tap that the board has queued.
        var cancelsQueuedTap = slot == _tappedPit && !OwnMoves.IsPossible;
        _tappedPit = cancelsQueuedTap ? null : slot;
    }

    /// <summary>Returns the node that a drag from here moves, or null. Ignores ordinary lists, which <see cref="ScrollNavigator"/> records.</summary>
    private static Stagenode? FindDragTarget(Stagenode? hit)
    {
        var target = hit?.GetAbove<IPointerDrag>() as Stagelet;
        var isOrdinaryList = target is ScrollView { IsUnbounded: false };
        return isOrdinaryList ? null : target?.Node;
    }

    /// <summary>Records a press that has ended, or the drag that it has become.</summary>
    private void RecordPress(Press press)
    {
        var isDrag = press.Path.Exists(static point => point.Offset.Length() > MinDrag);
        if (isDrag)
        {
            if (press.CanDrag) RegisterAction(new DragNavigationAction(press.Element, press.Place, press.Path), press.ScreenState);
            return;
        }
        var isDisabled = press.Node.Get<Button>() is { IsInteractable: false };
        if (press.StopsList || isDisabled) return;
        // Replays must click the same text, but the gems on the results screen change quickly, even during a press.
        var element = press.Element with { Text = Element.Of(press.Node).Text };
        // The duration of a short press doesn't matter.
        var heldSeconds = Stage.Clock.Time - press.Time;
        var recordedSeconds = heldSeconds > LongPress ? (float)heldSeconds : 0;
        RegisterAction(new ButtonNavigationAction(element, press.Place, recordedSeconds), press.ScreenState);
    }
}

/// <summary>Records where lists come to rest after the player has moved them by dragging or with the mouse wheel.</summary>
internal sealed class ScrollNavigator : Navigator
{
    // In canvas pixels, because a fraction of the list would be a long way on the map.
    private const float MaxRestSpeed = 50, MinDistance = 20;

    private ScrollView? _scrollRect;
    private Vector2 _startScroll, _startPosition;
    private double _startTime;
    private bool _isHeld;
    private ScreenState _screenState = ScreenState.Unknown;

    public override void OnReport(in InputReport report)
    {
        if (report.Kind is InputKind.Release or InputKind.LetGo) _isHeld = false;
        if (report.Kind is not (InputKind.Press or InputKind.Wheel)) return;
        var view = Stage.Input.FindTarget(report.Position)?.GetAbove<ScrollView>();
        var continuesScrolling = report.Kind == InputKind.Wheel && view != null && view == _scrollRect;
        if (continuesScrolling) return;
        Finish();
        if (view == null || view.IsUnbounded) return;
        _scrollRect = view;
        _startScroll = view.NormalizedPosition;
        _startPosition = view.Content.Position;
        _startTime = Stage.Clock.Time;
        _isHeld = report.Kind == InputKind.Press;
        _screenState = ScreenState.Now;
    }

    public override void Update()
    {
        var view = _scrollRect.OnStage();
        if (view == null || _isHeld || view.IsApproaching) return;
        if (view.Velocity.Length() < MaxRestSpeed) Finish();
    }

    protected override void OnStopListeningAndRecording() => Finish();

    /// <summary>Records how far the list has moved, if it has.</summary>
    private void Finish()
    {
        var view = _scrollRect.OnStage();
        if (view != null && Vector2.Distance(view.Content.Position, _startPosition) > MinDistance)
        {
            var duration = (float)(Stage.Clock.Time - _startTime);
            var action = new ScrollNavigationAction(Element.Of(view.Node), duration, _startScroll, view.NormalizedPosition) { StartTime = _startTime };
            RegisterAction(action, _screenState);
        }
        _scrollRect = null;
    }
}

/// <summary>Records keys and typed text.</summary>
internal sealed class KeyNavigator : Navigator
{
    public override void OnReport(in InputReport report)
    {
        switch (report.Kind)
        {
            case InputKind.Text:
                RegisterAction(new TextNavigationAction(report.Text));
                break;
            case InputKind.Back:
                RegisterAction(new KeyNavigationAction(Key.Escape, KeyModifiers.None));
                break;
            // Repeats of a held key only matter while text is being typed.
            case InputKind.Key when !report.IsRepeat || Stage.Input.Focus != null:
                RegisterAction(new KeyNavigationAction(report.Key, report.Modifiers));
                break;
        }
    }
}

/// <summary>Records QA button presses and cheats.</summary>
internal sealed class QANavigator : Navigator, IQAMethodCalledListener
{
    public void OnQAMethodCalled(QAMethod method) => RegisterAction(new QANavigationAction(Element.Of(method.Script.Node), method.Id));

    protected override void OnStartListeningAndRecording()
    {
        ManualTestManager.AddQAMethodCalledListener(this);
        CheatBook.Called += OnCheat;
    }

    protected override void OnStopListeningAndRecording()
    {
        ManualTestManager.RemoveQAMethodCalledListener(this);
        CheatBook.Called -= OnCheat;
    }

    private void OnCheat(string cheats) => RegisterAction(new CheatNavigationAction(cheats));
}
