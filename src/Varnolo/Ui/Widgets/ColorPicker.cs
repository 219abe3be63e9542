using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>A row of colours to choose from.</summary>
public sealed class ColorPicker : Widget
{
    private const float SwatchSize = 54, MaxStep = 76;

    private static readonly Sprite Ring = new(static (canvas, area) =>
    {
        using var paint = Painters.Pen(Palette.Sun, width: 6);
        canvas.DrawOval(area, paint);
    }) { Bleed = 6 };

    private readonly Noise _noise = new(UiSounds.Tab, Noise.SlightVariation);
    private readonly Stagenode _row = new("Drops");
    private IReadOnlyList<Color> _colors = [];
    private Color? _chosen;

    public Action<Color>? Changed { get; set; }

    public override Vector2 PreferredSize => new(1000, 64);

    public void Show(IReadOnlyList<Color> colors, Color? chosen)
    {
        _colors = colors;
        _chosen = chosen;
        if (IsOnNode && Node.Stage != null) Refill();
    }

    protected override void Build()
    {
        Node.Add(_row);
        _row.Add(new RtlLayout());
        Refill();
    }

    private void Refill()
    {
        foreach (var swatch in _row.Children.ToArray()) swatch.DestroyNow();
        var step = Math.Min(MaxStep, Node.Size.X / Math.Max(1, _colors.Count));
        var size = Math.Min(SwatchSize, step - 6);
        for (var i = 0; i < _colors.Count; i++)
        {
            var color = _colors[i];
            var display = new ColorDisplay { ColorChanged = Choose };
            display.SetColor(color);
            var swatch = display.In(Rect.Around((i - (_colors.Count - 1) / 2f) * step, 0, size, size));
            // Compare the colours as whole bytes, because saved colours have been rounded.
            if (_chosen is { } chosen && (SKColor)chosen == (SKColor)color) swatch.Add(new Stagenode("Chosen") { new Picture(Ring) }.Fill(-6));
            _row.Add(swatch);
        }
    }

    private void Choose(Color color)
    {
        _noise.Play();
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
