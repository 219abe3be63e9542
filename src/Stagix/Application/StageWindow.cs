namespace Stagix;

/// <summary>The window that shows the stage. This base class is used when there is no window, and ignores all changes.</summary>
public class StageWindow
{
    public virtual bool FillsScreen { get => false; set { } }

    /// <summary>Whether the player may be able to see the window now, as far as the system can tell.</summary>
    public virtual bool IsVisible => false;

    /// <summary>Highlights the window's task bar entry until the player returns to it.</summary>
    public virtual void RequestAttention() { }

    /// <summary>Resizes the window. The size is in the system's window units, which may differ from pixels.</summary>
    public virtual void Resize(int width, int height) { }

    /// <summary>The size of the screen that the window is on, or 0 if there is no window.</summary>
    public virtual (int Width, int Height) Desktop => default;
}
