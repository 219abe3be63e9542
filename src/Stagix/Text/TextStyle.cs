namespace Stagix;

public enum FontWeight { Text, Heavy }

/// <summary>The look of text. The size is in canvas pixels. All other lengths are multiples of it, so that a style looks the same at any size.</summary>
public sealed record TextStyle(float Size)
{
    public FontWeight Weight { get; init; } = FontWeight.Heavy;
    public Color Color { get; init; } = Color.White;

    /// <summary>The colour of the outline, or clear for none.</summary>
    public Color Outline { get; init; } = Color.Clear;
    public float OutlineWidth { get; init; } = .18f;

    /// <summary>How far the outline is shifted down.</summary>
    public float OutlineDrop { get; init; } = .05f;

    /// <summary>How much the letters' corners are rounded, which also makes the letters a little heavier.</summary>
    public float Softness { get; init; } = .045f;

    /// <summary>The colour of the blurred shadow, or clear for none.</summary>
    public Color Shadow { get; init; } = Color.Clear;
    public float ShadowDrop { get; init; } = .08f;
    public float ShadowBlur { get; init; } = .06f;

    public float LetterSpacing { get; init; }

    /// <summary>The distance from one line to the next.</summary>
    public float LineHeight { get; init; } = 1.25f;
}
