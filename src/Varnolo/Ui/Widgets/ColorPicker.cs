/*
 * Builds a centred grid of tappable colour discs and rings the chosen one. Show stores the colours
 * and the choice, and Refill rebuilds all discs from these two fields. A tap runs from the button
 * in ColorDisplay through its ColorChanged callback to Choose, which moves the ring and then tells
 * the owner through Changed.
 */
using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Colours to choose from, in a row or two.</summary>
public sealed class ColorPicker : Widget
{
    private const float Gap = 22, MinGap = 6, RoomForRing = 10;

    private static readonly Sprite Ring = new(static (canvas, area) =>
    {
        using var paint = Painters.Pen(Palette.Sun, width: 6);
        canvas.DrawOval(area, paint);
    }) { Bleed = 6 };

    private readonly Noise _noise = new(UiSounds.Tab, Noise.SlightVariation);
    private readonly Stagenode _drops = new("Drops");
    private IReadOnlyList<Color> _colors = [];
    /// <summary>
    /// Null, or a colour that isn't in the list, leaves every disc without a ring.
    /// </summary>
    private Color? _chosen;

    public Action<Color>? Changed { get; set; }

    public int Rows { get; init; } = 1;

    /// <summary>The size of a colour. Colours are smaller if their row would be too long.</summary>
    public float SwatchSize { get; init; } = 54;

    /// <summary>
    /// One row needs 76 - 22 + 10 = 64 units of height, two need 140.
    /// </summary>
    public override Vector2 PreferredSize => new(1000, Rows * (SwatchSize + Gap) - Gap + RoomForRing);

    public void Show(IReadOnlyList<Color> colors, Color? chosen)
    {
        _colors = colors;
        _chosen = chosen;
        // Before Build has run, storing the fields is enough, because Build ends with a refill.
        if (IsOnNode && Node.Stage != null) Refill();
    }

    protected override void Build()
    {
        Node.Add(_drops);
        _drops.Add(new RtlLayout());
        Refill();
    }

    private void Refill()
    {
        foreach (var swatch in _drops.Children.ToArray()) swatch.DestroyNow();
        // Rounds up, so 7 colours in 2 rows give 4 columns, and the last row holds 3.
        var columns = (_colors.Count + Rows - 1) / Rows;
        // Shrinks to fit: 20 columns in a width of 1000 give a step of 50 and discs of 44. Max
        // prevents a division by zero when there are no colours.
        var step = Math.Min(SwatchSize + Gap, Node.Size.X / Math.Max(1, columns));
        var size = Math.Min(SwatchSize, step - MinGap);
        for (var i = 0; i < _colors.Count; i++)
        {
            var color = _colors[i];
            var display = new ColorDisplay { ColorChanged = Choose };
            display.SetColor(color);
            var (row, column) = Math.DivRem(i, columns);
            // Offsets are symmetrical around the middle: 4 columns with a step of 76 lie at -114,
            // -38, 38 and 114. Rows use the same step, so they also move closer when discs shrink.
            var swatch = display.In(Rect.Around((column - (columns - 1) / 2f) * step, ((Rows - 1) / 2f - row) * step, size, size));
            // Compare the colours as whole bytes, because saved colours have been rounded.
            if (_chosen is { } chosen && (SKColor)chosen == (SKColor)color) swatch.Add(new Stagenode("Chosen") { new Picture(Ring) }.Fill(-6));
            _drops.Add(swatch);
        }
    }

    private void Choose(Color color)
    {
        _noise.Play();
        // The ring moves before listeners run, so a listener that calls Show itself has the last
        // word.
        Show(_colors, color);
        Changed?.Invoke(color);
    }
}

/// <summary>A colour that can be tapped.</summary>
internal sealed class ColorDisplay : Widget
{
    private static readonly Sprite Disc = new(static (canvas, area) =>
    {
        using var disc = Painters.Rounded(area, area.Width / 2);
        Painters.Shadow(canvas, disc, drop: 4, softness: 5, strength: 110);
        using var paint = Painters.Brush(SKColors.White);
        canvas.DrawPath(disc, paint);
    }) { Bleed = 12 };

    private readonly Picture _colorPreview = new(Disc);

    public Action<Color>? ColorChanged { get; set; }

    public override Vector2 PreferredSize => new(54);

    public void SetColor(Color color) => _colorPreview.Color = color;

    public void OnTapColor() => ColorChanged?.Invoke(_colorPreview.Color);

    protected override void Build()
    {
        Node.Add(_colorPreview);
        Node.Add(new HasOwnSound());
        Node.Add(new Button(OnTapColor));
    }
}
