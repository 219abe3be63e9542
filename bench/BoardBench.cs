using BenchmarkDotNet.Attributes;
using Gallery;
using SkiaSharp;
using Stagix;
using Varnolo.Boards;
using Varnolo.Match.Engine;

namespace Bench;

/// <summary>Measures a frame in the middle of a capture, with 72 stones on the board and a dozen of them in the air.</summary>
public class BoardBench
{
    private readonly Renderer _renderer = new();
    private readonly SKSurface _surface = SKSurface.Create(new SKImageInfo(540, 960));
    private HeadlessHost _host = null!;

    [GlobalSetup]
    public void Setup()
    {
        _host = new(540, 960);
        var parameters = LoneMatch.CreateParameters();
        parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout([1, 0, 12, 8, 4, 4, 0, 5, 6, 6, 4, 11, 11, 0]);
        parameters.MatchModifiers!.RemoveAll(modifier => modifier is StoneSpeedMatchModifier);

        // Keep the captured stones in the air until the measurement is over.
        parameters.MatchModifiers.Add(new StoneSpeedMatchModifier(new() { GlobalSpeedMultiplier = 4, CaptureWaitDuration = float.MaxValue }));
        _host.Stage.Scenes.Show("Match", LoneMatch.Build(parameters));
        for (var i = 0; i < 400; i++)
        {
            _host.Step();
            Thread.Sleep(1);
        }
        _host.Tap(_host.Stage.Scenes.FindFirst<BoardSkin>()!.GetSlotAgent(0).Node);
        _host.Run(4);
    }

    [GlobalCleanup]
    public void End() => _host.Dispose();

    [Benchmark]
    public bool UpdateLayoutAndRecording()
    {
        _host.Step();
        return _host.Stage.Draw();
    }

    [Benchmark]
    public void WithPainting()
    {
        UpdateLayoutAndRecording();
        _renderer.Render(_surface, _host.Stage.Drawing);
    }
}
