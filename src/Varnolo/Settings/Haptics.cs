namespace Varnolo.Settings;

/// <summary>Short taps that a machine gives the hand.</summary>
public interface IHaptics
{
    /// <summary>What the player wants; without it nothing is felt.</summary>
    bool IsEnabled { get; set; }

    /// <summary>Whether there is anything to feel.</summary>
    bool CanVibrate => true;

    void Initialize();

    /// <summary>One strong tap.</summary>
    void Pop();

    /// <summary>One weak tap.</summary>
    void Peek();

    /// <summary>A few weak taps: no.</summary>
    void Nope();
}

/// <summary>For machines that lie on a desk.</summary>
public sealed class NoHaptics : IHaptics
{
    public bool IsEnabled { get; set; }

    public bool CanVibrate => false;

    public void Initialize() { }
    public void Pop() { }
    public void Peek() { }
    public void Nope() { }
}
