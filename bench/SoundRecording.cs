using System.Diagnostics;
using System.Runtime.InteropServices;
using Gallery;
using SDL;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Sound;

namespace Bench;

/// <summary>
/// Plays a match in real time with an audio device that writes to a file, and looks for gaps in
/// the recording. The music never pauses, so any silence is a gap. Returns the number of gaps.
/// </summary>
static class SoundRecording
{
    // The number of consecutive zero samples that count as a gap. Sound waves cross zero but don't stay there.
    private const int ZerosPerGap = 24;

    // Ignore the start of the recording, while the match is still being built.
    private const int SecondsToSkip = 8;

    // The device writes the game's mono sound to both stereo channels.
    private const int Channels = 2;

    /// <summary>Records with a small, a medium and a large buffer of the device.</summary>
    public static int RunAll(int seconds) => new[] { 256, 1024, 4096 }.Sum(frames => Run(frames, seconds));

    /// <param name="frames">The length of the device's buffer.</param>
    private static int Run(int frames, int seconds)
    {
        var path = Path.Combine(Path.GetTempPath(), $"match-{frames}.raw");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "disk");
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DISK_OUTPUT_FILE, path);
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{frames}");

        // Keep the music in memory, so that it plays from the start.
        var music = Clips.Music[0].Sound.Render();
        using var host = new HeadlessHost();
        using (var device = SoundDevice.TryOpen(host.Stage.Sound))
        {
            if (device == null) return -1;
            host.Stage.Scenes.Show("Match", LoneMatch.Build());
            var watch = Stopwatch.StartNew();
            var simulatedSeconds = 0d;
            var lastMoveSecond = 0;
            while (watch.Elapsed.TotalSeconds < seconds + SecondsToSkip)
            {
                var now = watch.Elapsed.TotalSeconds;
                for (; simulatedSeconds < now; simulatedSeconds += HeadlessHost.FrameTime) host.Step();
                if (now > SecondsToSkip / 2 && (int)now > lastMoveSecond)
                {
                    lastMoveSecond = (int)now;
                    Sow(lastMoveSecond);
                }
                Thread.Sleep(8);
            }
        }
        GC.KeepAlive(music);
        var samples = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(path)).ToArray();
        File.Delete(path);
        return ReportGaps(frames, samples);
    }

    private static void Sow(int second)
    {
        var services = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;
        services.GetService<IInputController>()?.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = "player", SlotIndex = second % 6 }));
    }

    private static int ReportGaps(int frames, float[] samples)
    {
        float[] mono = [.. samples.Where(static (_, i) => i % Channels == 0).Skip(SecondsToSkip * Sound.SampleRate)];
        var gaps = 0;
        var zeros = 0;
        foreach (var sample in mono)
        {
            zeros = sample == 0 ? zeros + 1 : 0;
            if (zeros == ZerosPerGap) gaps++;
        }
        Console.WriteLine(
            $"Buffer of {frames} frames: {gaps} gaps in {mono.Length / (float)Sound.SampleRate:F1} s, "
            + $"{SoundAnalysis.OverallLoudness(mono):F1} LUFS, peak {mono.Max(MathF.Abs):F2}");
        return gaps;
    }
}
