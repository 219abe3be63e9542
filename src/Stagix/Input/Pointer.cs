using System.Numerics;

namespace Stagix;

/// <summary>A finger or the mouse, told to the components that it touches.</summary>
public sealed class Pointer(int id)
{
    /// <summary>0 is the mouse's left button and the first finger.</summary>
    public int Id { get; } = id;

    /// <summary>In scene units.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>How far it moved since its last event.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    public double PressTime { get; internal set; }

    public bool IsDown { get; internal set; }

    /// <summary>True once it has moved too far for a tap.</summary>
    public bool IsDragging { get; internal set; }

    /// <summary>The topmost node under it that catches input.</summary>
    public Stagenode? Over { get; internal set; }

    internal Stagenode? Pressed { get; set; }
    internal Stagenode? Clicked { get; set; }
    internal Stagenode? Dragged { get; set; }
}

/// <summary>A component that answers pointers. Whoever implements one of its kinds also catches what lies below it.</summary>
public interface IPointerTarget;

public interface IPointerDown : IPointerTarget { void OnPointerDown(Pointer pointer); }

/// <summary>Told to the node that was pressed, wherever the pointer is let go.</summary>
public interface IPointerUp : IPointerTarget { void OnPointerUp(Pointer pointer); }

/// <summary>Pressed and let go on the same node, without a drag between.</summary>
public interface IPointerClick : IPointerTarget { void OnPointerClick(Pointer pointer); }

public interface IPointerHover : IPointerTarget { void OnPointerEnter(Pointer pointer); void OnPointerExit(Pointer pointer); }

public interface IPointerDrag : IPointerTarget
{
    /// <summary>Told of every press here, before anything inside answers it. True keeps it from them, as when a gliding list is stopped.</summary>
    bool TakesPress(Pointer pointer) => false;

    void OnDragBegin(Pointer pointer) { }
    void OnDrag(Pointer pointer);
    void OnDragEnd(Pointer pointer) { }
}

public interface IPointerWheel : IPointerTarget { void OnWheel(Pointer pointer, Vector2 steps); }

/// <summary>Gives a node another shape for the pointer than its rectangle.</summary>
public interface IPointerShape { bool Contains(Vector2 local); }

/// <summary>A component that keys and typed text go to while <see cref="Input.Focus"/> is it.</summary>
public interface IKeyTarget
{
    void OnKey(Key key, KeyModifiers modifiers);
    void OnText(string text);
    void OnFocusLost();
}
