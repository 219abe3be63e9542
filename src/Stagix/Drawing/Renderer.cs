using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws a <see cref="DrawList"/> on a surface.</summary>
public sealed class Renderer : IDisposable
{
    private const int MaxFilters = 512;

    /// <summary>The number of pixels from which an image counts as large.</summary>
    private const float LargeImage = 500 * 500;

    /// <summary>Images that are shown at less than this scale need a mipmap, because they would flicker otherwise.</summary>
    private const float SmallScale = .6f;

    /// <summary>How much the scale of an image may differ from 1 because of rounding.</summary>
    private const float MaxScaleError = .002f;

    /// <summary>If less than this fraction of the picture has changed, repainting that part is faster than keeping a copy of the background.</summary>
    private const float WorthwhileShare = .25f;

    private static readonly SKSamplingOptions SmoothSampling = new(SKFilterMode.Linear);
    private static readonly SKSamplingOptions ExactSampling = new(SKFilterMode.Nearest);

    /// <summary>Uses the nearest mipmap. Blending two of them costs ten times as much.</summary>
    private static readonly SKSamplingOptions MipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    private readonly SKPaint _paint = new();
    private readonly Dictionary<uint, SKColorFilter> _filters = [];
    private readonly StaticBackground _background = new();
    private readonly TintCache _tintCache = new();
    private readonly ParallelPainter _parallelPainter = new();
    private readonly HashSet<Painting> _failed = [];
    private bool _isSoftware;

    /// <summary>Returns the area of the surface that has changed.</summary>
    public SKRectI Render(SKSurface surface, DrawList list)
    {
        _isSoftware = surface.Context == null;
        _tintCache.BeginFrame();
        var damage = list.TakeDamage(surface);
        var firstVisible = FindFirstVisible(list);
        var showsOnlyBackground = UpdateBackground(surface, list, firstVisible, damage);
        // Without a graphics card, only paint what has changed, unless everything above the background is missing.
        var paintsPart = _isSoftware && !showsOnlyBackground && !damage.IsWhole;
        var changed = Paint(surface, list, firstVisible, list.Ops.Length, paintsPart ? damage : null);
        damage.Clear();
        return changed;
    }

    public void Dispose()
    {
        _paint.Dispose();
        _background.Dispose();
        _tintCache.Dispose();
        _parallelPainter.Dispose();
        foreach (var filter in _filters.Values) filter.Dispose();
    }

    /// <summary>Returns the index of the first operation to draw. Everything below it is hidden, like the map behind an opening chest.</summary>
    private static int FindFirstVisible(DrawList list)
    {
        var ops = list.Ops;
        for (var i = ops.Length - 1; i > 0; i--)
            if (ops[i].Hides(list.PixelWidth, list.PixelHeight)) return i;
        return 0;
    }

    /// <summary>
    /// Forgets the copy of the background if it's outdated, and makes a new one if that is worthwhile. Returns whether it has made one. The surface then
    /// shows only the background.
    /// </summary>
    private bool UpdateBackground(SKSurface surface, DrawList list, int firstVisible, Damage damage)
    {
        var unchangedCount = list.TakeUnchangedCount();
        if (!_isSoftware)
        {
            // A graphics card repaints everything faster than it could keep a copy.
            _background.Forget();
            return false;
        }

        // A copy is useless if all operations that are at rest are hidden.
        if (unchangedCount <= firstVisible) unchangedCount = 0;
        var backgroundEnd = _background.Begin(surface, unchangedCount, isWorthwhile: damage.Share > WorthwhileShare);
        var isBackgroundVisible = backgroundEnd > firstVisible;
        // If nothing moves above the background, no frame will need a copy of it.
        var isAnythingAbove = backgroundEnd < list.Ops.Length;
        if (!isBackgroundVisible || !isAnythingAbove) return false;

        // Paint the background alone and copy it, before anything else covers it.
        Paint(surface, list, firstVisible, backgroundEnd, part: null);
        _background.Keep(surface, backgroundEnd);
        return true;
    }

    /// <summary>Paints the operations up to an end, beginning with the copy of the background if there is one. Returns the painted area.</summary>
    /// <param name="part">The part of the picture that has changed, or null to paint the whole picture.</param>
    private SKRectI Paint(SKSurface surface, DrawList list, int firstVisible, int end, Damage? part)
    {
        var area = part?.Bounds ?? SKRectI.Create(list.PixelWidth, list.PixelHeight);
        // A painting that reads the pixels below it must run directly on the surface, so leave no pixels to other threads.
        var pixelCount = list.ReadsPixelsBelow ? 0 : (part?.Share ?? 1) * list.PixelWidth * list.PixelHeight;
        var canvas = _parallelPainter.Begin(surface, area, pixelCount);
        var initialState = canvas.Save();
        part?.Clip(canvas);
        var start = PaintBackground(canvas, firstVisible);
        Draw(canvas, list, start, end, part);
        canvas.RestoreToCount(initialState);
        canvas.ResetMatrix();
        _parallelPainter.End();
        return area;
    }

    /// <summary>Shows the copy of the background, or clears the canvas if there is none.</summary>
    /// <returns>The index of the first operation that must still be drawn.</returns>
    private int PaintBackground(SKCanvas canvas, int firstVisible)
    {
        if (_background.CopiedCount > firstVisible)
        {
            _background.Show(canvas);
            return _background.CopiedCount;
        }
        // If lower operations are hidden, the first visible one covers everything, so the canvas needn't be cleared.
        if (firstVisible == 0) canvas.Clear(SKColors.Black);
        return firstVisible;
    }

    /// <summary>Draws the operations from start to end.</summary>
    /// <param name="part">The part of the picture that has changed, or null to draw the whole picture.</param>
    private void Draw(SKCanvas canvas, DrawList list, int start, int end, Damage? part)
    {
        var clip = ClipShape.None;
        var unclipped = canvas.Save();
        foreach (ref readonly var op in list.Ops[start..end])
        {
            if (part != null && !op.IsBoundless && !part.Touches(op.Bounds)) continue;
            if (op.Clip != clip)
            {
                canvas.RestoreToCount(unclipped);
                canvas.Save();
                clip = op.Clip;
                SetClip(canvas, list.Clips, clip);
            }
            if (op.Image != null) DrawImage(canvas, op, op.Image);
            else DrawPainting(canvas, op);
        }
        canvas.RestoreToCount(unclipped);
    }

    /// <summary>Clips the canvas to a shape and all shapes around it.</summary>
    private static void SetClip(SKCanvas canvas, List<ClipShape> clips, int index)
    {
        if (index == ClipShape.None) return;
        var (outer, shape, transform) = clips[index];
        SetClip(canvas, clips, outer);
        canvas.SetMatrix(ToSkia(transform));
        canvas.ClipRoundRect(shape, SKClipOperation.Intersect, antialias: true);
    }

    private void DrawImage(SKCanvas canvas, in DrawOp op, SKImage image)
    {
        _paint.Color = Color.White with { A = op.Tint.A };
        _paint.BlendMode = op.Blend;
        image = ApplyTint(image, op.Tint with { A = 1 });

        var transform = op.Transform;
        var scale = new Vector2(
            op.Target.Width * transform.M11 / Math.Max(1, op.Source.Width),
            op.Target.Height * transform.M22 / Math.Max(1, op.Source.Height));
        var isUnscaled = Math.Abs(scale.X - 1) < MaxScaleError && Math.Abs(scale.Y - 1) < MaxScaleError;
        // Keep an unscaled image sharp by aligning it to whole pixels, if that is allowed. Always align large images: an error of half a pixel can't be seen
        // there, but filtering them would take ten times as long.
        var isLarge = op.Source.Width * op.Source.Height > LargeImage;
        var mayAlign = op.SnapsToPixels || isLarge;
        if (op.IsUprightImage && isUnscaled && mayAlign)
        {
            var left = MathF.Round(transform.M31 + op.Target.Left * transform.M11);
            var top = MathF.Round(transform.M32 + op.Target.Top * transform.M22);
            canvas.ResetMatrix();
            canvas.DrawImage(image, op.Source, SKRect.Create(left, top, op.Source.Width, op.Source.Height), ExactSampling, _paint);
            return;
        }

        canvas.SetMatrix(ToSkia(transform));
        var isSmall = op.IsUprightImage && Math.Min(scale.X, scale.Y) < SmallScale;
        canvas.DrawImage(image, op.Source, op.Target, isSmall ? MipmapSampling : SmoothSampling, _paint);
    }

    /// <summary>Returns a tinted copy of the image if there is one. Otherwise, has the paint tint the image while drawing it.</summary>
    private SKImage ApplyTint(SKImage image, SKColor tint)
    {
        // A graphics card tints images at no extra cost.
        var copy = _isSoftware && tint != SKColors.White ? _tintCache.Find(image, tint) : null;
        _paint.ColorFilter = copy == null ? FilterFor(tint) : null;
        return copy ?? image;
    }

    private void DrawPainting(SKCanvas canvas, in DrawOp op)
    {
        var before = canvas.Save();
        canvas.SetMatrix(ToSkia(op.Transform));
        try
        {
            op.Painting!(canvas, op.Tint);
        }
        catch (Exception exception)
        {
            // Log it only once, because the painting may fail in every frame.
            if (_failed.Add(op.Painting!)) Log.Exception(exception, "[Renderer] Drawing failed");
        }
        canvas.RestoreToCount(before);
    }

    private SKColorFilter? FilterFor(SKColor tint)
    {
        if (tint == SKColors.White) return null;
        if (_filters.TryGetValue((uint)tint, out var filter)) return filter;
        if (_filters.Count >= MaxFilters)
        {
            foreach (var old in _filters.Values) old.Dispose();
            _filters.Clear();
        }
        filter = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        _filters[(uint)tint] = filter;
        return filter;
    }

    private static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
