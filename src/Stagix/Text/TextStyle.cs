namespace Stagix;

public enum FontWeight { Text, Heavy }

/// <summary>How text looks. Sizes are canvas pixels; widths are shares of the size, so a style keeps its look at any size.</summary>
public sealed record TextStyle(float Size)
{
    public FontWeight Weight { get; init; } = FontWeight.Heavy;
    public Color Color { get; init; } = Color.White;

    /// <summary>Clear for none.</summary>
    public Color Outline { get; init; } = Color.Clear;
    public float OutlineWidth { get; init; } = .18f;

    /// <summary>How much lower than the letters the outline sits.</summary>
    public float OutlineDrop { get; init; } = .05f;

    /// <summary>Rounds the letters' corners.</summary>
    public float Softness { get; init; } = .045f;

    public float LetterSpacing { get; init; }

    /// <summary>From one line to the next.</summary>
    public float LineHeight { get; init; } = 1.25f;

    /// <summary>How far ink may reach beyond the letters.</summary>
    internal float Margin => Size * (OutlineWidth + OutlineDrop) + 2;
}
