using System.Numerics;
using SkiaSharp;

namespace Stagix;

public enum FillDirection { Right, Left, Up, Down }

/// <summary>Shows a sprite in its node's rectangle. It can be partly filled, for example as a progress bar.</summary>
public sealed class Picture(Sprite? sprite = null) : Graphic, IPreferredSize
{
    public Sprite? Sprite { get; set; } = sprite;

    /// <summary>How much of the sprite is visible, from 0 to 1.</summary>
    public float Fill { get; set; } = 1;

    public FillDirection FillDirection { get; set; }

    /// <summary>
    /// The width at which the sprite is painted. If the node is narrower, part of the sprite's middle is left out, so the middle must look the same everywhere.
    /// That way, a bar can grow without being repainted.
    /// </summary>
    public float WholeWidth { get; set; }

    /// <summary>How the picture is combined with what is behind it. Use Plus for light effects.</summary>
    public SKBlendMode Blend { get; set; } = SKBlendMode.SrcOver;

    public Vector2 PreferredSize => Sprite?.Size ?? default;

    protected override void Draw(DrawList list)
    {
        if (Sprite == null || Fill <= 0) return;
        var area = Node.Rect;
        if (WholeWidth > area.Width)
        {
            DrawEnds(list, Sprite, area);
            return;
        }
        if (Fill >= 1)
        {
            list.Sprite(Sprite, area, Color, Blend);
            return;
        }

        var image = Sprite.Render(area, list.Density, out var bounds);
        var shown = SKRect.Intersect(bounds, GetFilledPart(area.ToSkia(), bounds));
        if (shown.IsEmpty) return;
        var source = SKRect.Create(
            (shown.Left - bounds.Left) * list.Density, (shown.Top - bounds.Top) * list.Density, shown.Width * list.Density, shown.Height * list.Density);
        list.Image(image, source, shown, Color, Blend);
    }

    /// <summary>Leaves out part of the middle, so that a sprite painted at its whole width fits into a narrower area.</summary>
    private void DrawEnds(DrawList list, Sprite sprite, Rect area)
    {
        var image = sprite.Render(new(area.XMin, area.YMin, WholeWidth, area.Height), list.Density, out var bounds);
        // Leave out whole pixel columns, so that no seam is visible where the two ends meet.
        var gapStart = MathF.Round((area.Center.X - bounds.Left) * list.Density);
        var gapEnd = gapStart + MathF.Round((WholeWidth - area.Width) * list.Density);
        Show(0, gapStart, bounds.Left);
        Show(gapEnd, image.Width, bounds.Left + gapStart / list.Density);

        // Draws the part of the image between two pixel columns at the given position.
        void Show(float from, float to, float left)
        {
            var source = new SKRect(from, 0, to, image.Height);
            var target = SKRect.Create(left, bounds.Top, (to - from) / list.Density, bounds.Height);
            list.Image(image, source, target, Color, Blend);
        }
    }

    /// <summary>
    /// Returns the visible part of the picture. <see cref="Fill"/> refers to the area without its shadows. They stay visible on all sides except the one that
    /// is cut off.
    /// </summary>
    private SKRect GetFilledPart(SKRect area, SKRect whole) => FillDirection switch
    {
        FillDirection.Right => new(whole.Left, whole.Top, area.Left + area.Width * Fill, whole.Bottom),
        FillDirection.Left => new(area.Right - area.Width * Fill, whole.Top, whole.Right, whole.Bottom),
        FillDirection.Down => new(whole.Left, whole.Top, whole.Right, area.Top + area.Height * Fill),
        _ => new(whole.Left, area.Bottom - area.Height * Fill, whole.Right, whole.Bottom),
    };
}
