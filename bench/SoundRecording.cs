using System.Diagnostics;
using System.Runtime.InteropServices;
using Gallery;
using SDL;
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Bench;

/// <summary>
/// Plays a match in real time into a device that writes a file, and looks for holes in what was written: the music never
/// stands still, so silence is one. Answers how many there are.
/// </summary>
static class SoundRecording
{
    // Waves cross zero, but never stay there.
    private const int LongestZero = 24;
    private const int SecondsToBegin = 8;

    public static int Run(int frames, int seconds)
    {
        var path = Path.Combine(Path.GetTempPath(), $"match-{frames}.raw");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "disk");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, path);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{frames}");

        using var host = new HeadlessHost();
        using (var device = SoundDevice.TryOpen(host.Stage.Sound))
        {
            if (device == null) return -1;
            host.Stage.Scenes.Show("Match", LoneMatch.Build());
            var (watch, shown, move) = (Stopwatch.StartNew(), 0d, 0);
            while (watch.Elapsed.TotalSeconds < seconds + SecondsToBegin)
            {
                var now = watch.Elapsed.TotalSeconds;
                for (; shown < now; shown += HeadlessHost.FrameTime) host.Step();
                if (now > SecondsToBegin / 2 && (int)now > move) Sow(move = (int)now);
                Thread.Sleep(8);
            }
        }
        var samples = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(path)).ToArray();
        File.Delete(path);
        return Tell(frames, samples);
    }

    private static void Sow(int second)
    {
        var services = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        if (services.GetService<IBoardGameService>()?.VarnoloCoreService is { } core)
            core.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = "player", SlotIndex = second % 6 }));
    }

    private static int Tell(int frames, float[] samples)
    {
        // The device may have more than one channel; all say the same.
        var (holes, zeros) = (0, 0);
        var begin = Array.FindIndex(samples, static sample => MathF.Abs(sample) > .01f);
        foreach (var sample in samples.AsSpan(Math.Max(0, begin)))
        {
            zeros = sample == 0 ? zeros + 1 : 0;
            if (zeros == LongestZero) holes++;
        }
        Console.WriteLine($"{frames} frames: {holes} holes in {samples.Length} samples, {SoundBench.LoudnessOf(samples):F1} LUFS in the loudest moment, peak {samples.Max(MathF.Abs):F2}");
        return holes;
    }
}
