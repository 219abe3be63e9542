using System.Numerics;

namespace Stagix;

internal readonly record struct FittingKey(
    string Text, TextStyle Style, TextAlign Align, TextFit Fit, Vector2 Size, int MaxLines, float MinScale, bool ReadsTags, string? GlyphLanguage)
{
    /// <summary>Returns how wide a text may be before it shrinks to a scale.</summary>
    public float GetMaxWidth(float scale) => Size.X / scale;
}

/// <summary>What makes a text fit: it is broken into lines at its full size, shortened if there are too many, and then shrunk.</summary>
/// <param name="MaxWidth">The maximum width of a line before the text shrinks.</param>
/// <param name="Scale">The displayed size, relative to the full size.</param>
internal readonly record struct TextLimits(float MaxWidth, int MaxLines, float Scale)
{
    public static TextLimits Unbroken(int maxLines, float scale = 1) => new(float.PositiveInfinity, maxLines, scale);
}

/// <summary>How a text fits into a rectangle.</summary>
/// <param name="Unshrunk">The text at its full size. If it wraps, its lines are as wide as the rectangle.</param>
/// <param name="Limits">The limits of the lines that are shown.</param>
internal readonly record struct Fitting(FittingKey Key, TextLayout Unshrunk, TextLimits Limits)
{
    // Text shrinks in steps, so that a rectangle that changes its size doesn't need a new image every frame.
    private const float Step = 1 / 32f;

    private const int MaxBalancedLines = 6;

    // In scripts without spaces, a line may end within a word. Text of up to two lines may shrink a little further to avoid that. Longer text keeps its size.
    private const int MaxLinesWithWholeWords = 2;
    private const float MinScaleForWholeWords = .8f;

    /// <summary>The lines that are shown, before they shrink to <see cref="Scale"/>.</summary>
    public TextLayout Shown => Unshrunk.With(Limits.MaxWidth, Limits.MaxLines);

    public float Scale => Limits.Scale;

    public static Fitting Find(in FittingKey key)
    {
        var maxWidth = key.Fit is TextFit.Wrap or TextFit.WrapAndShrink ? key.Size.X : float.PositiveInfinity;
        var layout = TextLayout.Create(key.Text, key.Style, maxWidth, key.MaxLines, key.ReadsTags);
        var limits = key.Fit switch
        {
            TextFit.Shrink => Shrink(key, layout),
            TextFit.Wrap => GetBalancedLimits(key, layout, scale: 1),
            TextFit.WrapAndShrink => WrapAndShrink(key, layout),
            _ => TextLimits.Unbroken(key.MaxLines),
        };
        return new Fitting(key, layout, limits);
    }

    private static TextLimits Shrink(in FittingKey key, TextLayout layout)
    {
        if (layout.Width <= key.Size.X) return TextLimits.Unbroken(key.MaxLines);
        var scale = MathF.Floor(key.Size.X / layout.Width / Step) * Step;
        if (scale >= key.MinScale) return TextLimits.Unbroken(key.MaxLines, scale);
        // The text is too wide even at the smallest size. It may not wrap into more lines than it has, so it ends in an ellipsis.
        return new TextLimits(MaxWidth: key.GetMaxWidth(key.MinScale), MaxLines: layout.Lines.Length, Scale: key.MinScale);
    }

    private static TextLimits WrapAndShrink(in FittingKey key, TextLayout layout)
    {
        for (var scale = 1f; scale > key.MinScale; scale -= Step)
        {
            var wrapped = layout.With(key.GetMaxWidth(scale), int.MaxValue);
            if (!Fits(wrapped, key, scale)) continue;
            // This is the largest size, but a slightly smaller one may be better.
            var withWholeWords = NeedsWholeWords(wrapped) ? ShrinkForWholeWords(key, layout, scale) : null;
            return withWholeWords ?? GetBalancedLimits(key, wrapped, scale);
        }

        // The text doesn't fit at any size, so it is shortened to the lines that do.
        var lineHeight = key.Style.Size * key.Style.LineHeight * key.MinScale;
        var fittingLines = Math.Max(1, (int)(key.Size.Y / lineHeight));
        return new TextLimits(MaxWidth: key.GetMaxWidth(key.MinScale), MaxLines: Math.Min(key.MaxLines, fittingLines), Scale: key.MinScale);
    }

    /// <summary>Whether a text is short enough to shrink for whole words, and a line may end within one.</summary>
    private static bool NeedsWholeWords(TextLayout wrapped) => wrapped.UncertainLineEnds > 0 && wrapped.Lines.Length <= MaxLinesWithWholeWords;

    /// <summary>Returns the limits for the next smaller size at which lines end with whole words, or null if the text would become too small.</summary>
    private static TextLimits? ShrinkForWholeWords(in FittingKey key, TextLayout layout, float largestScale)
    {
        for (var scale = largestScale - Step; scale > key.MinScale && scale >= MinScaleForWholeWords; scale -= Step)
        {
            var wrapped = layout.With(key.GetMaxWidth(scale), int.MaxValue);
            if (Fits(wrapped, key, scale) && !NeedsWholeWords(wrapped)) return GetBalancedLimits(key, wrapped, scale);
        }
        return null;
    }

    private static TextLimits GetBalancedLimits(in FittingKey key, TextLayout wrapped, float scale) =>
        new(Balance(key, wrapped, key.GetMaxWidth(scale)), key.MaxLines, scale);

    private static bool Fits(TextLayout layout, in FittingKey key, float scale) =>
        !layout.BreaksWords && layout.Lines.Length <= key.MaxLines && layout.Height * scale <= key.Size.Y + .5f;

    /// <summary>Returns the width at which centred lines are about equally long, so that the last line isn't a single word.</summary>
    private static float Balance(in FittingKey key, TextLayout layout, float width)
    {
        var isCentred = key.Align.Share().X == .5f;
        if (!isCentred || layout.Lines.Length is < 2 or > MaxBalancedLines || layout.IsCut) return width;
        var tooNarrow = width / 2;
        var wideEnough = width;
        while (wideEnough - tooNarrow > width / 64)
        {
            var middle = (tooNarrow + wideEnough) / 2;
            var narrower = layout.With(middle, int.MaxValue);
            var isWorse = narrower.Lines.Length > layout.Lines.Length || narrower.BreaksWords || narrower.UncertainLineEnds > layout.UncertainLineEnds;
            if (isWorse) tooNarrow = middle;
            else wideEnough = middle;
        }
        return wideEnough;
    }
}
