namespace Varnolo.Settings;

/// <summary>Haptic feedback: makes the machine vibrate briefly.</summary>
public interface IHaptics
{
    /// <summary>Whether the player has vibration turned on. If not, the other methods do nothing.</summary>
    bool IsEnabled { get; set; }

    /// <summary>Whether the machine can vibrate at all.</summary>
    bool CanVibrate => true;

    void Initialize();

    /// <summary>Vibrates once, strongly.</summary>
    void Pop();

    /// <summary>Vibrates once, weakly.</summary>
    void Peek();

    /// <summary>Vibrates weakly a few times, to show that something isn't possible.</summary>
    void Nope();
}

/// <summary>Does nothing. Used on machines that can't vibrate, such as desktop computers.</summary>
public sealed class NoHaptics : IHaptics
{
    public bool IsEnabled { get; set; }

    public bool CanVibrate => false;

    public void Initialize() { }
    public void Pop() { }
    public void Peek() { }
    public void Nope() { }
}
