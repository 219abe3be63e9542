namespace Stagix;

/// <summary>The window around the stage. Without one, changes have no effect.</summary>
public class StageWindow
{
    public virtual bool FillsScreen { get => false; set { } }

    /// <summary>Whether anybody could look at it now, as far as the desktop tells.</summary>
    public virtual bool IsInSight => false;

    /// <summary>Lets its place in the task bar stand out until the player comes.</summary>
    public virtual void CallPlayer() { }

    /// <summary>In the units in which the desktop measures windows.</summary>
    public virtual void Resize(int width, int height) { }

    /// <summary>The size of the screen on which it lies; 0 when there is none.</summary>
    public virtual (int Width, int Height) Desktop => default;
}
