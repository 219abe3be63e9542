namespace Varnolo.Settings;

/// <summary>Short vibrations of the machine that the player can feel.</summary>
public interface IHaptics
{
    /// <summary>Whether the player wants vibration. If not, none of these methods has an effect.</summary>
    bool IsEnabled { get; set; }

    /// <summary>Whether the machine can vibrate at all.</summary>
    bool CanVibrate => true;

    void Initialize();

    /// <summary>One strong vibration.</summary>
    void Pop();

    /// <summary>One weak vibration.</summary>
    void Peek();

    /// <summary>A few weak vibrations, when something is refused.</summary>
    void Nope();
}

/// <summary>For machines that can't vibrate, such as desktop computers.</summary>
public sealed class NoHaptics : IHaptics
{
    public bool IsEnabled { get; set; }

    public bool CanVibrate => false;

    public void Initialize() { }
    public void Pop() { }
    public void Peek() { }
    public void Nope() { }
}
