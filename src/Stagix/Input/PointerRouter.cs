using System.Numerics;

namespace Stagix;

/// <summary>Finds the nodes that a pointer affects, and turns its movements into presses, clicks and drags.</summary>
internal sealed class PointerRouter(Stage stage)
{
    /// <summary>How far a pressed pointer must move to count as a drag, in scene units.</summary>
    private const float DragDistance = .12f;

    private readonly Dictionary<int, Pointer> _pointers = [];

    public Pointer Get(int id)
    {
        if (_pointers.TryGetValue(id, out var known)) return known;
        var pointer = new Pointer(id);
        _pointers[id] = pointer;
        return pointer;
    }

    public void Press(int id, Vector2 position)
    {
        var pointer = UpdatePointer(id, position);
        // If the previous release was never reported, end that press first.
        if (pointer.IsDown) EndPress(pointer, isClick: false);
        pointer.IsDown = true;
        pointer.IsDragging = false;
        pointer.PressPosition = position;
        pointer.PressTime = stage.Clock.UnscaledTime;
        var hit = FindTarget(pointer.Over);
        pointer.Pressed = Find<IPointerDown>(hit) ?? Find<IPointerUp>(hit);
        pointer.Clicked = Find<IPointerClick>(hit);
        pointer.Dragged = Find<IPointerDrag>(hit);
        EndTypingElsewhere(pointer);

        // A component that handles drags can keep the press from all others.
        var isTaken = false;
        Notify<IPointerDrag>(pointer.Dragged, it => isTaken |= it.TakesPress(pointer));
        if (isTaken)
        {
            pointer.Pressed = null;
            pointer.Clicked = null;
        }
        Notify<IPointerDown>(pointer.Pressed, it => it.OnPointerDown(pointer));
    }

    public void Move(int id, Vector2 position)
    {
        var pointer = UpdatePointer(id, position);
        if (!pointer.IsDown) return;
        if (!pointer.IsDragging && Vector2.Distance(position, pointer.PressPosition) >= DragDistance)
        {
            pointer.IsDragging = true;
            TakeOver(pointer);
            Notify<IPointerDrag>(pointer.Dragged, it => it.OnDragBegin(pointer));
        }
        if (pointer.IsDragging) Notify<IPointerDrag>(pointer.Dragged, it => it.OnDrag(pointer));
    }

    public void Release(int id, Vector2 position)
    {
        Move(id, position);
        var pointer = Get(id);
        if (!pointer.IsDown) return;
        var releasedOn = Find<IPointerClick>(FindTarget(pointer.Over));
        EndPress(pointer, isClick: releasedOn == pointer.Clicked);
    }

    /// <summary>Ends every press and drag at its current position, without a click.</summary>
    public void ReleaseAll()
    {
        foreach (var pointer in _pointers.Values.Where(static pointer => pointer.IsDown).ToArray())
            EndPress(pointer, isClick: false);
    }

    public void Wheel(Vector2 position, Vector2 steps)
    {
        var pointer = UpdatePointer(0, position);
        var target = Find<IPointerWheel>(FindTarget(pointer.Over));
        Notify<IPointerWheel>(target, it => it.OnWheel(pointer, steps));
    }

    /// <summary>Takes the focus from a text field if the player has pressed something else.</summary>
    private void EndTypingElsewhere(Pointer pointer)
    {
        if (stage.Input.Focus is not Stagelet focused) return;
        if (focused.Node != pointer.Pressed && focused.Node != pointer.Clicked) stage.Input.Focus = null;
    }

    private static void EndPress(Pointer pointer, bool isClick)
    {
        pointer.IsDown = false;
        Notify<IPointerUp>(pointer.Pressed, it => it.OnPointerUp(pointer));
        if (isClick) Notify<IPointerClick>(pointer.Clicked, it => it.OnPointerClick(pointer));
        if (pointer.IsDragging) Notify<IPointerDrag>(pointer.Dragged, it => it.OnDragEnd(pointer));
        pointer.IsDragging = false;
        pointer.Pressed = null;
        pointer.Clicked = null;
        pointer.Dragged = null;
    }

    /// <summary>
    /// Cancels the press for all nodes except the one that handles the drag. Without such a node, the press may still end as a tap.
    /// </summary>
    private static void TakeOver(Pointer pointer)
    {
        if (pointer.Dragged == null) return;
        if (pointer.Clicked != pointer.Dragged) pointer.Clicked = null;
        if (pointer.Pressed == pointer.Dragged) return;
        Notify<IPointerUp>(pointer.Pressed, it => it.OnPointerUp(pointer));
        pointer.Pressed = null;
    }

    /// <summary>Moves the pointer, and notifies the nodes that it has left and entered.</summary>
    private Pointer UpdatePointer(int id, Vector2 position)
    {
        var pointer = Get(id);
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        var over = HitTest.Topmost(stage, position);
        if (over == pointer.Over) return pointer;

        // A node that has begun to ignore input must still learn that the pointer has left.
        var oldTarget = Find<IPointerHover>(pointer.Over);
        var newTarget = Find<IPointerHover>(FindTarget(over));
        pointer.Over = over;
        if (oldTarget == newTarget) return pointer;
        Notify<IPointerHover>(oldTarget, it => it.OnPointerExit(pointer));
        Notify<IPointerHover>(newTarget, it => it.OnPointerEnter(pointer));
        return pointer;
    }

    /// <summary>Returns the node, or null if it currently ignores input.</summary>
    public static Stagenode? FindTarget(Stagenode? hit)
    {
        for (var at = hit; at != null; at = at.Parent)
            if (at.Group is { IsRunning: true, Interactable: false } || at.Curtain is { IsDown: true }) return null;
        return hit;
    }

    /// <summary>Returns the nearest node, from the given one upwards, with a running component of a type.</summary>
    private static Stagenode? Find<T>(Stagenode? from) where T : class
    {
        for (var at = from; at != null; at = at.Parent)
            if (at.GetAll<T>().Any(static target => target is Stagelet { IsRunning: true })) return at;
        return null;
    }

    private static void Notify<T>(Stagenode? node, Action<T> call) where T : class
    {
        if (node.IfAlive() is not { ActiveInTree: true } live) return;
        foreach (var target in live.GetAll<T>().ToArray())
        {
            if (target is not Stagelet { IsRunning: true }) continue;
            try
            {
                call(target);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{target.GetType().Name}] A pointer handler failed on '{live.Name}'");
            }
        }
    }
}
