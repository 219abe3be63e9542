using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws a <see cref="DrawList"/> on a surface.</summary>
public sealed class Renderer : IDisposable
{
    private const int MaxFilters = 512;
    private const float LargeImage = 500 * 500;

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
        var damage = list.TakeDamage(surface);
        var firstVisible = FindFirstVisible(list);

        // A graphics card repaints everything faster than it could keep a copy, and tints images at no extra cost.
        _isSoftware = surface.Context == null;
        var stillCount = list.TakeStillCount();
        if (_isSoftware) _background.Begin(surface, stillCount > firstVisible ? stillCount : 0, damage.Share > WorthwhileShare);
        else _background.Forget();
        _tintCache.BeginFrame();

        var isPart = _isSoftware && !damage.IsWhole && _background.CountToKeep == 0;
        var changed = isPart ? damage.Bounds : SKRectI.Create(list.PixelWidth, list.PixelHeight);
        var pixels = list.LooksBelow ? 0 : damage.Share * list.PixelWidth * list.PixelHeight;
        var canvas = _parallelPainter.Begin(surface, changed, pixels);
        var initialState = canvas.Save();
        if (isPart) damage.Clip(canvas);
        if (_background.Count > firstVisible) _background.Show(canvas);
        else if (firstVisible == 0) canvas.Clear(SKColors.Black);

        var start = Math.Max(_background.Count, firstVisible);
        var countToKeep = _background.CountToKeep;
        if (countToKeep > start && countToKeep < list.Ops.Length)
        {
            Draw(canvas, list, start, countToKeep, part: null);
            _parallelPainter.End();
            _background.Keep(surface);
            canvas = _parallelPainter.Begin(surface, changed, pixels);
            start = countToKeep;
        }
        Draw(canvas, list, start, list.Ops.Length, isPart ? damage : null);
        canvas.RestoreToCount(initialState);
        canvas.ResetMatrix();
        _parallelPainter.End();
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

    /// <summary>Draws the operations from start to end.</summary>
    /// <param name="part">The part of the picture that has changed, or null to draw the whole picture.</param>
    private void Draw(SKCanvas canvas, DrawList list, int start, int end, Damage? part)
    {
        var ops = list.Ops;
        var clip = -1;
        var unclipped = canvas.Save();
        for (var i = start; i < end; i++)
        {
            ref readonly var op = ref ops[i];
            if (part != null && !op.IsBoundless && !part.Touches(op.Bounds)) continue;
            if (op.Clip != clip)
            {
                canvas.RestoreToCount(unclipped);
                canvas.Save();
                clip = op.Clip;
                SetClip(canvas, list.Clips, clip);
            }
            if (op.Image != null) DrawImage(canvas, op);
            else DrawPainting(canvas, op);
        }
        canvas.RestoreToCount(unclipped);
    }

    private static void SetClip(SKCanvas canvas, List<ClipShape> clips, int index)
    {
        if (index < 0) return;
        SetClip(canvas, clips, clips[index].Outer);
        canvas.SetMatrix(ToSkia(clips[index].Transform));
        canvas.ClipRoundRect(clips[index].Shape, SKClipOperation.Intersect, antialias: true);
    }

    private void DrawImage(SKCanvas canvas, in DrawOp op)
    {
        _paint.Color = new(255, 255, 255, (byte)(Math.Min(op.Tint.A, 1) * 255 + .5f));
        var image = op.Image!;
        SKColor tint = op.Tint with { A = 1 };
        var copy = _isSoftware && tint != SKColors.White ? _tintCache.Find(image, tint) : null;
        _paint.ColorFilter = copy == null ? FilterFor(tint) : null;
        image = copy ?? image;
        _paint.BlendMode = op.Blend;

        // Keep an unscaled image sharp by aligning it to whole pixels, if that is allowed. Always align large images: an error of half a pixel can't be seen
        // there, but filtering them would take ten times as long.
        var transform = op.Transform;
        var scale = new Vector2(
            op.Target.Width * transform.M11 / Math.Max(1, op.Source.Width),
            op.Target.Height * transform.M22 / Math.Max(1, op.Source.Height));
        var isUpright = transform.M12 == 0 && transform.M21 == 0;
        var isUnscaled = Math.Abs(scale.X - 1) < .002f && Math.Abs(scale.Y - 1) < .002f;
        if (isUpright && isUnscaled && (op.SnapsToPixels || op.Source.Width * op.Source.Height > LargeImage))
        {
            var left = MathF.Round(transform.M31 + op.Target.Left * transform.M11);
            var top = MathF.Round(transform.M32 + op.Target.Top * transform.M22);
            canvas.ResetMatrix();
            canvas.DrawImage(image, op.Source, SKRect.Create(left, top, op.Source.Width, op.Source.Height), ExactSampling, _paint);
            return;
        }

        canvas.SetMatrix(ToSkia(transform));
        var isSmall = isUpright && Math.Min(scale.X, scale.Y) < .6f;
        canvas.DrawImage(image, op.Source, op.Target, isSmall ? MipmapSampling : SmoothSampling, _paint);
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
        return _filters[(uint)tint] = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
    }

    private static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);
}
