namespace Stagix;

/// <summary>A visible component.</summary>
public abstract class Graphic : Stagelet
{
    public Color Color { get; set; } = Color.White;

    /// <summary>Whether the component blocks taps on what is behind it, even if its node doesn't handle them.</summary>
    public bool CatchesInput { get; set; }

    /// <summary>Adds what is visible now to the list. Called every frame, and must not change anything.</summary>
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
