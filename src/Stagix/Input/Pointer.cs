using System.Numerics;

namespace Stagix;

/// <summary>The mouse or a finger, as passed to the components that it touches.</summary>
public sealed class Pointer(int id)
{
    /// <summary>0 for the mouse or the first finger.</summary>
    public int Id { get; } = id;

    /// <summary>The pointer's position, in scene units.</summary>
    public Vector2 Position { get; internal set; }

    /// <summary>How far the pointer has moved since its last event.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    public double PressTime { get; internal set; }

    public bool IsDown { get; internal set; }

    /// <summary>Whether the pointer has moved far enough during the current press to count as a drag.</summary>
    public bool IsDragging { get; internal set; }

    /// <summary>The topmost node under the pointer that catches input.</summary>
    public Stagenode? Over { get; internal set; }

    internal Stagenode? Pressed { get; set; }
    internal Stagenode? Clicked { get; set; }
    internal Stagenode? Dragged { get; set; }
}

/// <summary>A component that handles pointer events. Its node also blocks input to everything that it covers.</summary>
public interface IPointerTarget;

public interface IPointerDown : IPointerTarget { void OnPointerDown(Pointer pointer); }

/// <summary>Called on the pressed node when the pointer is released anywhere, or when another node starts to handle a drag.</summary>
public interface IPointerUp : IPointerTarget { void OnPointerUp(Pointer pointer); }

/// <summary>Called if the pointer was pressed and released on the same node, unless another node has handled a drag in between.</summary>
public interface IPointerClick : IPointerTarget { void OnPointerClick(Pointer pointer); }

public interface IPointerHover : IPointerTarget { void OnPointerEnter(Pointer pointer); void OnPointerExit(Pointer pointer); }

public interface IPointerDrag : IPointerTarget
{
    /// <summary>
    /// Called for every press on the node or below it, before any other component handles the press. Return true to keep it from them, for example when the
    /// press stops a gliding list.
    /// </summary>
    bool TakesPress(Pointer pointer) => false;

    void OnDragBegin(Pointer pointer) { }
    void OnDrag(Pointer pointer);
    void OnDragEnd(Pointer pointer) { }
}

public interface IPointerWheel : IPointerTarget { void OnWheel(Pointer pointer, Vector2 steps); }

/// <summary>Gives a node a hit area that differs from its rectangle.</summary>
public interface IPointerShape { bool Contains(Vector2 local); }

/// <summary>A component that receives keys and typed text while it has the <see cref="Input.Focus"/>.</summary>
public interface IKeyTarget
{
    void OnKey(Key key, KeyModifiers modifiers);
    void OnText(string text);

    /// <inheritdoc cref="InputKind.Composition"/>
    void OnComposition(string text) { }

    void OnFocusLost();
}
