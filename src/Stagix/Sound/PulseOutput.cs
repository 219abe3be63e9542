using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>Plays sounds through a PulseAudio server. While the server has no output, restarts or hangs, sounds continue but can't be heard.</summary>
internal sealed unsafe partial class PulseOutput : IDisposable
{
    private const string Library = "libpulse-simple.so.0";
    private const int Playback = 1, LittleEndianFloats = 5;
    private const uint DefaultSize = uint.MaxValue;

    private const int BuffersPerSecond = 100;

    /// <summary>How many buffers the server keeps, so that a short delay can't be heard.</summary>
    private const int BuffersAhead = 4;

    private const int RetryMilliseconds = 1000;

    /// <summary>
    /// How long to stay connected while nothing is playing. Without a connection, the server may switch the output off, and the next sound starts late.
    /// </summary>
    private static readonly TimeSpan SilenceBeforeDisconnecting = TimeSpan.FromMinutes(1);

    private readonly Mixer _mixer;
    private readonly AutoResetEvent _wakeUp = new(false);
    private readonly Thread _thread;
    private volatile bool _isDisposed;
    private nint _connection;
    private long _retryAt;

    private PulseOutput(Mixer mixer)
    {
        _mixer = mixer;
        _thread = new(Play) { IsBackground = true, Name = "Speaker", Priority = ThreadPriority.AboveNormal };
        _mixer.WakeDevice = Wake;
        _thread.Start();
    }

    /// <summary>Returns null if PulseAudio's "simple" client library isn't installed.</summary>
    public static PulseOutput? TryOpen(Mixer mixer) => NativeLibrary.TryLoad(Library, out _) ? new(mixer) : null;

    public void Dispose()
    {
        _mixer.WakeDevice = null;
        _isDisposed = true;
        Wake();
        // A server that hangs must not keep the game from closing.
        if (_thread.Join(TimeSpan.FromSeconds(1))) _wakeUp.Dispose();
    }

    private void Wake() => _wakeUp.Set();

    private void Play()
    {
        var samples = new float[Sound.SampleRate / BuffersPerSecond];
        var silentBuffers = 0;
        while (!_isDisposed)
        {
            silentBuffers = _mixer.IsEmpty ? silentBuffers + 1 : 0;
            if (silentBuffers > BuffersPerSecond)
            {
                // After a second of silence, sleep until the next sound. The server then plays silence by itself.
                if (!_wakeUp.WaitOne(SilenceBeforeDisconnecting))
                {
                    Disconnect();
                    _wakeUp.WaitOne();
                }
                silentBuffers = 0;
            }
            _mixer.Mix(samples);
            if (!TryWrite(samples)) Thread.Sleep(1000 / BuffersPerSecond);
        }
        Disconnect();
    }

    /// <summary>Writes samples as soon as the server accepts them. Without an output, returns false and tries to connect once a second.</summary>
    private bool TryWrite(float[] samples)
    {
        if (_connection == 0 && Environment.TickCount64 >= _retryAt) Connect();
        if (_connection == 0) return false;
        fixed (float* first = samples)
            if (pa_simple_write(_connection, first, (nuint)(samples.Length * sizeof(float)), null) >= 0) return true;
        Log.Info("[PulseOutput] Lost the sound output");
        Disconnect();
        return false;
    }

    private void Connect()
    {
        var format = new SampleFormat(LittleEndianFloats, Sound.SampleRate, Channels: 1);
        const uint bufferBytes = sizeof(float) * Sound.SampleRate / BuffersPerSecond;
        var buffer = new BufferSizes(
            Most: DefaultSize, Aim: BuffersAhead * bufferBytes, BeforeStart: DefaultSize, LeastRequest: DefaultSize, Fragment: DefaultSize);
        _connection = pa_simple_new(null, "Varnolo", Playback, null, "Varnolo", &format, 0, &buffer, null);
        _retryAt = Environment.TickCount64 + RetryMilliseconds;
    }

    private void Disconnect()
    {
        if (_connection != 0) pa_simple_free(_connection);
        _connection = 0;
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_simple_new(
        string? server, string name, int direction, string? device, string stream, SampleFormat* format, nint channels, BufferSizes* buffer, int* error);

    [LibraryImport(Library)]
    private static partial int pa_simple_write(nint connection, float* samples, nuint bytes, int* error);

    [LibraryImport(Library)]
    private static partial void pa_simple_free(nint connection);

    private readonly record struct SampleFormat(int Kind, uint Rate, byte Channels);

    /// <summary>The server's buffer settings, in bytes. Aim is the amount that should always be buffered.</summary>
    private readonly record struct BufferSizes(uint Most, uint Aim, uint BeforeStart, uint LeastRequest, uint Fragment);
}
