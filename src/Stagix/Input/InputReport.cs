using System.Numerics;

namespace Stagix;

public enum InputKind
{
    Press,
    Move,
    Release,
    Wheel,
    Text,
    Key,
    KeyUp,

    /// <summary>The mouse's back button.</summary>
    Back,

    /// <summary>Ends every press and drag without a click.</summary>
    LetGo,

    /// <summary>The right mouse button. Only an <see cref="IInputGate"/> receives it.</summary>
    SideButton,

    /// <summary>Another finger, reported with the position of the first one. Only an <see cref="IInputGate"/> receives it.</summary>
    SecondFinger,

    /// <summary>All of the text that is still being composed, such as a Japanese word. Empty once it has been typed or cancelled.</summary>
    Composition,
}

/// <summary>One input event, as a value that can be stored, recorded and replayed.</summary>
/// <param name="Position">In scene units.</param>
public readonly record struct InputReport(InputKind Kind, Vector2 Position = default)
{
    public int Pointer { get; init; }

    /// <summary>How far the wheel was turned.</summary>
    public Vector2 Steps { get; init; }

    public string Text { get => field ?? ""; init; }
    public Key Key { get; init; }
    public KeyModifiers Modifiers { get; init; }
    public bool IsRepeat { get; init; }

    /// <summary>Whether the input comes from a recording rather than the player.</summary>
    public bool IsReplayed { get; init; }
}

/// <summary>Receives all input before the game does, and can withhold it.</summary>
public interface IInputGate
{
    bool Keeps(in InputReport report);
}
