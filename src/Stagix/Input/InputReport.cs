using System.Numerics;

namespace Stagix;

public enum InputKind
{
    Press, Move, Release, Wheel, Text, Key, KeyUp, Back, LetGo,

    /// <summary>The mouse's right button. Only a gate hears of it.</summary>
    SideButton,

    /// <summary>A further finger, told with the place of the first one. Only a gate hears of it.</summary>
    SecondFinger,
}

/// <summary>One thing that happened outside: a value that can be kept, written down and told again.</summary>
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

    /// <summary>Whether it comes from a recording. No hand could tell it so.</summary>
    public bool IsReplayed { get; init; }
}

/// <summary>Stands before the game: what it keeps never happened there.</summary>
public interface IInputGate
{
    bool Keeps(in InputReport report);
}
