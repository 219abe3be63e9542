using System.Numerics;

namespace Stagix;

/// <summary>Finds the nodes that a pointer affects, and turns its movements into presses, clicks and drags.</summary>
internal sealed class PointerRouter(Stage stage)
{
    private const float DragDistance = .12f;

    private readonly Dictionary<int, Pointer> _pointers = [];

    public Pointer Get(int id) => _pointers.TryGetValue(id, out var pointer) ? pointer : _pointers[id] = new(id);

    public void Press(int id, Vector2 position)
    {
        var pointer = At(id, position);
        // The previous release was never reported.
        if (pointer.IsDown) LetGo(pointer, isClick: false);
        pointer.IsDown = true;
        pointer.IsDragging = false;
        pointer.PressPosition = position;
        pointer.PressTime = stage.Clock.UnscaledTime;
        var hit = FindTarget(pointer.Over);
        pointer.Pressed = Find<IPointerDown>(hit) ?? Find<IPointerUp>(hit);
        pointer.Clicked = Find<IPointerClick>(hit);
        pointer.Dragged = Find<IPointerDrag>(hit);
        if (stage.Input.Focus is Stagelet typing && typing.Node != pointer.Pressed && typing.Node != pointer.Clicked) stage.Input.Focus = null;
        var isTaken = false;
        Tell<IPointerDrag>(pointer.Dragged, it => isTaken |= it.TakesPress(pointer));
        if (isTaken)
        {
            pointer.Pressed = null;
            pointer.Clicked = null;
        }
        Tell<IPointerDown>(pointer.Pressed, it => it.OnPointerDown(pointer));
    }

    public void Move(int id, Vector2 position)
    {
        var pointer = At(id, position);
        if (!pointer.IsDown) return;
        if (!pointer.IsDragging && Vector2.Distance(position, pointer.PressPosition) >= DragDistance)
        {
            pointer.IsDragging = true;
            TakeOver(pointer);
            Tell<IPointerDrag>(pointer.Dragged, it => it.OnDragBegin(pointer));
        }
        if (pointer.IsDragging) Tell<IPointerDrag>(pointer.Dragged, it => it.OnDrag(pointer));
    }

    public void Release(int id, Vector2 position)
    {
        Move(id, position);
        var pointer = Get(id);
        if (pointer.IsDown) LetGo(pointer, isClick: Find<IPointerClick>(FindTarget(pointer.Over)) == pointer.Clicked);
    }

    /// <summary>Ends every press and drag at its current position, without a click.</summary>
    public void ReleaseAll()
    {
        foreach (var pointer in _pointers.Values.Where(static pointer => pointer.IsDown).ToArray())
            LetGo(pointer, isClick: false);
    }

    public void Wheel(Vector2 position, Vector2 steps)
    {
        var pointer = At(0, position);
        Tell<IPointerWheel>(Find<IPointerWheel>(FindTarget(pointer.Over)), it => it.OnWheel(pointer, steps));
    }

    private static void LetGo(Pointer pointer, bool isClick)
    {
        pointer.IsDown = false;
        Tell<IPointerUp>(pointer.Pressed, it => it.OnPointerUp(pointer));
        if (isClick) Tell<IPointerClick>(pointer.Clicked, it => it.OnPointerClick(pointer));
        if (pointer.IsDragging) Tell<IPointerDrag>(pointer.Dragged, it => it.OnDragEnd(pointer));
        pointer.IsDragging = false;
        pointer.Pressed = null;
        pointer.Clicked = null;
        pointer.Dragged = null;
    }

    /// <summary>
    /// A node that handles drags takes the press away from others. If there is none, or if it is the pressed node itself,
    /// the press may still end as a tap.
    /// </summary>
    private static void TakeOver(Pointer pointer)
    {
        if (pointer.Dragged == null) return;
        if (pointer.Clicked != pointer.Dragged) pointer.Clicked = null;
        if (pointer.Pressed == pointer.Dragged) return;
        Tell<IPointerUp>(pointer.Pressed, it => it.OnPointerUp(pointer));
        pointer.Pressed = null;
    }

    private Pointer At(int id, Vector2 position)
    {
        var pointer = Get(id);
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        var over = HitTest.Topmost(stage, position);
        if (over == pointer.Over) return pointer;

        var before = Find<IPointerHover>(pointer.Over);
        var now = Find<IPointerHover>(FindTarget(over));
        pointer.Over = over;
        if (before == now) return pointer;
        Tell<IPointerHover>(before, it => it.OnPointerExit(pointer));
        Tell<IPointerHover>(now, it => it.OnPointerEnter(pointer));
        return pointer;
    }

    public static Stagenode? FindTarget(Stagenode? hit)
    {
        for (var at = hit; at != null; at = at.Parent)
            if (at.Group is { IsRunning: true, Interactable: false } || at.Curtain is { IsDown: true }) return null;
        return hit;
    }

    private static Stagenode? Find<T>(Stagenode? from) where T : class
    {
        for (var at = from; at != null; at = at.Parent)
            if (at.GetAll<T>().Any(static target => target is Stagelet { IsRunning: true })) return at;
        return null;
    }

    private static void Tell<T>(Stagenode? node, Action<T> tell) where T : class
    {
        if (node.IfAlive() is not { ActiveInTree: true } live) return;
        foreach (var target in live.GetAll<T>().ToArray())
        {
            if (target is not Stagelet { IsRunning: true }) continue;
            try
            {
                tell(target);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{target.GetType().Name}] A pointer handler failed on '{live.Name}'");
            }
        }
    }
}
