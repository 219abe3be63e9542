namespace Stagix;

/// <summary>A component that can be seen.</summary>
public abstract class Graphic : Stagelet
{
    public Color Color { get; set; } = Color.White;

    /// <summary>Whether it keeps taps from what lies behind it, even when nobody here answers them.</summary>
    public bool CatchesInput { get; set; }

    /// <summary>Lists what is to be seen now. It runs in every frame and must not change anything.</summary>
    protected abstract void Draw(DrawList list);

    internal void Show(DrawList list)
    {
        try
        {
            Draw(list);
        }
        catch (Exception exception)
        {
            Fail(exception, nameof(Draw));
        }
    }
}
