using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Plays through a PulseAudio server that can end up without an output. Until another output is
/// connected, sounds continue unheard.
/// </summary>
internal sealed unsafe partial class PulseOutput : IDisposable
{
    private const string Library = "libpulse-simple.so.0";
    private const int Playback = 1, LittleEndianFloats = 5;
    private const uint Usual = uint.MaxValue;
    private const int PiecesInSecond = 100, PiecesAhead = 4;

    private readonly Mixer _mixer;
    private readonly AutoResetEvent _wanted = new(false);
    private readonly Thread _thread;
    private volatile bool _isOver;
    private nint _line;
    private long _nextTry;

    private PulseOutput(Mixer mixer)
    {
        _mixer = mixer;
        _thread = new(Play) { IsBackground = true, Name = "Speaker", Priority = ThreadPriority.AboveNormal };
        _mixer.OutputNeeded += Wake;
        _thread.Start();
    }

    /// <summary>Returns null if the system lacks the library with the simple API.</summary>
    public static PulseOutput? TryOpen(Mixer mixer) => NativeLibrary.TryLoad(Library, out _) ? new(mixer) : null;

    public void Dispose()
    {
        _mixer.OutputNeeded -= Wake;
        _isOver = true;
        Wake();
        // A server that hangs must not keep the game from closing.
        if (_thread.Join(TimeSpan.FromSeconds(1))) _wanted.Dispose();
    }

    private void Wake() => _wanted.Set();

    private void Play()
    {
        var samples = new float[Sound.SampleRate / PiecesInSecond];
        var silentPieces = 0;
        while (!_isOver)
        {
            silentPieces = _mixer.IsEmpty ? silentPieces + 1 : 0;
            if (silentPieces > PiecesInSecond)
            {
                HangUp();
                _wanted.WaitOne();
                silentPieces = 0;
            }
            _mixer.Mix(samples);
            if (!TryWrite(samples)) Thread.Sleep(1000 / PiecesInSecond);
        }
        HangUp();
    }

    /// <summary>
    /// Waits until the server accepts more samples. Without an output it refuses them, and the next attempt follows a second later.
    /// </summary>
    private bool TryWrite(float[] samples)
    {
        if (_line == 0 && Environment.TickCount64 >= _nextTry) Call();
        if (_line == 0) return false;
        fixed (float* first = samples)
            if (pa_simple_write(_line, first, (nuint)(samples.Length * sizeof(float)), null) >= 0) return true;
        Log.Info("[PulseOutput] Lost the sound output");
        HangUp();
        return false;
    }

    private void Call()
    {
        var format = new SampleFormat(LittleEndianFloats, Sound.SampleRate, Channels: 1);
        var buffer = new BufferSizes(Usual, PiecesAhead * sizeof(float) * Sound.SampleRate / PiecesInSecond, Usual, Usual, Usual);
        _line = pa_simple_new(null, "Varnolo", Playback, null, "Varnolo", &format, 0, &buffer, null);
        _nextTry = Environment.TickCount64 + 1000;
    }

    private void HangUp()
    {
        if (_line != 0) pa_simple_free(_line);
        _line = 0;
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_simple_new(
        string? server, string name, int direction, string? device, string stream, SampleFormat* format, nint channels, BufferSizes* buffer, int* error);

    [LibraryImport(Library)]
    private static partial int pa_simple_write(nint line, float* samples, nuint bytes, int* error);

    [LibraryImport(Library)]
    private static partial void pa_simple_free(nint line);

    private readonly record struct SampleFormat(int Kind, uint Rate, byte Channels);

    /// <summary>In bytes. Aim is the amount that should always be buffered at the server.</summary>
    private readonly record struct BufferSizes(uint Most, uint Aim, uint BeforeStart, uint LeastRequest, uint Fragment);
}
