using System.Numerics;

namespace Stagix;

internal readonly record struct FittingKey(
    string Text, TextStyle Style, TextAlign Align, TextFit Fit, Vector2 Size, int MaxLines, float MinScale, bool ReadsTags, string? GlyphLanguage);

/// <summary>How a text fits into a rectangle: where lines break, how many there are, and how much the text shrinks.</summary>
/// <param name="Layout">The text at its full size, before shrinking.</param>
/// <param name="Lines">MaxWidth applies to the text at its full size. Share is the scale at which the text is shown.</param>
internal readonly record struct Fitting(FittingKey Key, TextLayout Layout, (float MaxWidth, int MaxLines, float Share) Lines)
{
    // Text shrinks in steps, so that a rectangle that changes its size doesn't need a new image every frame.
    private const float Step = 1 / 32f;

    private const int MaxBalancedLines = 6;

    // How far text of up to two lines may shrink so that the lines end with whole words.
    private const float MinShareForWholeWords = .8f;

    /// <summary>The lines as they are shown, still at their full size.</summary>
    public TextLayout Shown => Layout.With(Lines.MaxWidth, Lines.MaxLines);

    public static Fitting Find(in FittingKey key)
    {
        var layout = TextLayout.Create(key.Text, key.Style, key.Fit >= TextFit.Wrap ? key.Size.X : float.PositiveInfinity, key.MaxLines, key.ReadsTags);
        return new(key, layout, key.Fit switch
        {
            TextFit.Shrink => Shrink(key, layout),
            TextFit.Wrap => (Balance(key, layout, key.Size.X), key.MaxLines, 1),
            TextFit.WrapAndShrink => WrapAndShrink(key, layout),
            _ => (float.PositiveInfinity, key.MaxLines, 1),
        });
    }

    private static (float, int, float) Shrink(in FittingKey key, TextLayout layout)
    {
        if (layout.Width <= key.Size.X) return (float.PositiveInfinity, key.MaxLines, 1);
        var share = MathF.Floor(key.Size.X / layout.Width / Step) * Step;
        return share >= key.MinScale
            ? (float.PositiveInfinity, key.MaxLines, share)
            : (key.Size.X / key.MinScale, layout.Lines.Length, key.MinScale);
    }

    private static (float, int, float) WrapAndShrink(in FittingKey key, TextLayout layout)
    {
        (float, int, float)? largest = null;
        for (var share = 1f; share > key.MinScale && (largest == null || share >= MinShareForWholeWords); share -= Step)
        {
            layout = layout.With(key.Size.X / share, int.MaxValue);
            if (!Fits(layout, key, share)) continue;
            var found = (Balance(key, layout, key.Size.X / share), key.MaxLines, share);
            if (layout.DoubtfulEnds == 0 || layout.Lines.Length > 2) return found;
            largest ??= found;
        }
        if (largest != null) return largest.Value;

        var lines = Math.Max(1, (int)(key.Size.Y / (key.Style.Size * key.Style.LineHeight * key.MinScale)));
        return (key.Size.X / key.MinScale, Math.Min(key.MaxLines, lines), key.MinScale);
    }

    private static bool Fits(TextLayout layout, in FittingKey key, float share) =>
        !layout.BreaksWords && layout.Lines.Length <= key.MaxLines && layout.Height * share <= key.Size.Y + .5f;

    /// <summary>Returns the width at which centred lines are about equally long, so that the last line isn't a single word.</summary>
    private static float Balance(in FittingKey key, TextLayout layout, float width)
    {
        if (key.Align.Share().X != .5f || layout.Lines.Length is < 2 or > MaxBalancedLines || layout.IsCut) return width;
        var tooNarrow = width / 2;
        var wide = width;
        while (wide - tooNarrow > width / 64)
        {
            var middle = (tooNarrow + wide) / 2;
            var narrower = layout.With(middle, int.MaxValue);
            if (narrower.Lines.Length > layout.Lines.Length || narrower.BreaksWords || narrower.DoubtfulEnds > layout.DoubtfulEnds) tooNarrow = middle;
            else wide = middle;
        }
        return wide;
    }
}
