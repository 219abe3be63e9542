namespace Stagix;

/// <summary>The window that shows the stage. Without a window, changes have no effect.</summary>
public class StageWindow
{
    public virtual bool FillsScreen { get => false; set { } }

    /// <summary>Whether the player may be able to see the window now, as far as the desktop reports it.</summary>
    public virtual bool IsVisible => false;

    /// <summary>Highlights the window's task bar entry until the player returns to it.</summary>
    public virtual void RequestAttention() { }

    /// <summary>Resizes the window. Sizes are in the units that the desktop uses for windows.</summary>
    public virtual void Resize(int width, int height) { }

    /// <summary>The size of the screen that the window is on, or 0 if there is none.</summary>
    public virtual (int Width, int Height) Desktop => default;
}
