/*
 * Times three ways of producing a frame of one scene, at two widths. Setup builds the scene,
 * advances it, draws it once and copies the resulting images and positions into a list. The engine
 * benchmarks step the live scene, so its stones keep moving between calls, while the bare loop
 * repaints that fixed list.
 */
using BenchmarkDotNet.Attributes;
using SkiaSharp;
using Stagix;
using Varnolo.Art;

namespace Bench;

/// <summary>
/// Measures a busy frame: 150 moving stones, 60 pictures and 40 labels. The engine is measured with and without painting, and compared with a simple loop that
/// draws the same images at whole-pixel positions.
/// </summary>
public class FrameBench
{
    private const int Stones = 150, Pictures = 60, Labels = 40;

    private sealed class Drift(int index) : Stagelet
    {
        protected override void Update()
        {
            // The index puts each stone one second further along the same path, which spreads them
            // out.
            var time = (float)Stage.Clock.Time + index;
            Node.AnchoredPosition = new(MathF.Sin(time) * 480, MathF.Cos(time * .7f) * 800);
        }
    }

    private readonly Renderer _renderer = new();
    private readonly SKPaint _paint = new();
    private readonly List<(SKImage Image, SKPoint Place)> _bareImages = [];
    [Params(540, 1080)]
    public int Width { get; set; }

    private HeadlessHost _host = null!;
    private SKSurface _surface = null!;

    [GlobalSetup]
    public void Setup()
    {
        // Multiplying first keeps the integer ratio: 1080 * 16 / 9 is 1920, but 16 / 9 alone would
        // be 1.
        _host = new(Width, Width * 16 / 9);
        var roots = new List<Stagenode>();
        for (var i = 0; i < Pictures; i++)
            roots.Add(new("Picture", Rect.Around(i % 6 * 170 - 425, i / 6 * 180 - 810, 120, 90)) { new Picture(BoardArt.Hollow) });
        for (var i = 0; i < Labels; i++)
            roots.Add(new("Label", Rect.Around(i % 5 * 200 - 400, i / 5 * 200 - 700, 160, 60)) { new Label($"{i}", BoardTypography.Counter) });
        for (var i = 0; i < Stones; i++) roots.Add(new("Stone", Rect.Around(0, 0, 52, 52)) { new Picture(StoneArt.Glass[i % 6]), new Drift(i) });
        _host.Stage.Scenes.Show("Busy", roots);
        _surface = SKSurface.Create(new SKImageInfo(Width, Width * 16 / 9));
        _host.Step(3);
        // Draws once, because the loop below reads the resulting operations.
        EngineWithoutPainting();

        // Uses only offset and scale, so rotation would be lost: offset 100.4, left -26 and scale
        // 1 give 74.4, rounded to 74.
        foreach (var op in _host.Stage.Drawing.Ops)
            _bareImages.Add((op.Image!, new(MathF.Round(op.Transform.M31 + op.Target.Left * op.Transform.M11),
                MathF.Round(op.Transform.M32 + op.Target.Top * op.Transform.M22))));
    }

    [Benchmark]
    public bool EngineWithoutPainting()
    {
        _host.Step();
        return _host.Stage.Draw();
    }

    [Benchmark]
    public void EngineWithPainting()
    {
        // Repeats the other benchmark's work, so the difference between their results is the cost
        // of painting.
        EngineWithoutPainting();
        _renderer.Render(_surface, _host.Stage.Drawing);
    }

    [Benchmark(Baseline = true)]
    public void BareSkia()
    {
        var canvas = _surface.Canvas;
        canvas.Clear(SKColors.Black);
        var sampling = new SKSamplingOptions(SKFilterMode.Nearest);
        foreach (var (image, place) in _bareImages) canvas.DrawImage(image, place, sampling, _paint);
    }
}
