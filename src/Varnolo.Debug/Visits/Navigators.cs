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

    private readonly List<(float Time, Vector2 Offset)> _path = [];
    private Stagenode? _pressed, _dragged;
    private Element? _element;
    private Vector2 _place, _from;
    private double _pressTime;
    private ScreenState _screenState = ScreenState.Unknown;
    private bool _isGliding;
    private int? _tappedPit;
    private int _moveCount;

    public override void OnReport(in InputReport report)
    {
        if (report.Pointer != 0) return;
        switch (report.Kind)
        {
            case InputKind.Press:
                Begin(report.Position);
                break;
            case InputKind.Move when _pressed != null:
                var time = (float)(Stage.Clock.Time - _pressTime);
                _path.Add((time, (report.Position - _from) * Canvas.PixelsPerUnit));
                break;
            case InputKind.Release:
                End();
                break;
            case InputKind.LetGo:
                _pressed = null;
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

    /// <summary>Remembers what is pressed. <see cref="End"/> records it when it's clear what the player does with it.</summary>
    private void Begin(Vector2 position)
    {
        var hit = Stage.Input.FindTarget(position);
        _dragged = FindDragTarget(hit);
        _pressed = Element.FindPressTarget(hit) ?? _dragged;
        if (_pressed == null) return;
        var pit = _pressed.Get<SlotAgent>();
        if (pit != null)
        {
            // A second tap on the same pit cancels a tap that the board has queued.
            var cancelsQueuedTap = pit.SlotIndex == _tappedPit && !OwnMoves.IsPossible;
            _tappedPit = cancelsQueuedTap ? null : pit.SlotIndex;
            _pressed = null;
            return;
        }
        _element = Element.Of(_pressed);
        _place = Element.ToFraction(_pressed, position);
        _from = position;
        _pressTime = Stage.Clock.Time;
        _screenState = ScreenState.Now;
        // A press on a list that is scrolling fast only stops it.
        var list = hit?.GetAbove<ScrollView>();
        _isGliding = list != null && list.Velocity.Length() > ScrollView.FastGlide;
        _path.Clear();
    }

    /// <summary>Returns the node that a drag from here moves, or null. Ignores ordinary lists, which <see cref="ScrollNavigator"/> records.</summary>
    private static Stagenode? FindDragTarget(Stagenode? hit)
    {
        var target = hit?.GetAbove<IPointerDrag>() as Stagelet;
        var isOrdinaryList = target is ScrollView { IsUnbounded: false };
        return isOrdinaryList ? null : target?.Node;
    }

    /// <summary>Records a press or a drag.</summary>
    private void End()
    {
        var pressed = _pressed;
        if (pressed == null) return;
        _pressed = null;
        var isDrag = _path.Exists(static point => point.Offset.Length() > MinDrag);
        if (isDrag)
        {
            if (_dragged != null) RegisterAction(new DragNavigationAction(_element!, _place, [.. _path]), _screenState);
            return;
        }
        var isDisabled = pressed.Get<Button>() is { IsInteractable: false };
        if (_isGliding || isDisabled) return;
        // The duration of a short press doesn't matter.
        var heldSeconds = Stage.Clock.Time - _pressTime;
        var recordedSeconds = heldSeconds > LongPress ? (float)heldSeconds : 0;
        RegisterAction(new ButtonNavigationAction(_element!, _place, recordedSeconds), _screenState);
    }
}

/// <summary>Records where lists come to rest after the player has moved them by dragging or with the mouse wheel.</summary>
internal sealed class ScrollNavigator : Navigator
{
    private const float MaxRestSpeed = 50, MinDistance = .01f;

    private ScrollView? _scrollRect;
    private Vector2 _startScroll;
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
        if (view != null && Vector2.Distance(view.NormalizedPosition, _startScroll) > MinDistance)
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
    public void OnQAMethodCalled(QAMethod method) => RegisterAction(new QANavigationAction(Element.Of(method.Probexable.Node), method.Method));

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
