using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Keeps the machine's sound device, if there is one, open only while the player may hear the stage. Even silence takes processor time, and keeps some machines
/// from sleeping.
/// </summary>
internal sealed class SoundOutput(Mixer mixer)
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private IDisposable? _device;
    private bool _isHanging, _hasLogged;

    /// <summary>
    /// Opens a device if none is open. Called repeatedly, because the player may connect headphones, or another program may release a device.
    /// </summary>
    public void Open()
    {
        if (_device != null || _isHanging) return;
        var since = Stopwatch.GetTimestamp();
        _device = SoundDevice.TryOpen(mixer);
        if (_device != null) return;
        // Don't try again if the sound server hangs, because that blocks the window.
        _isHanging = Stopwatch.GetElapsedTime(since) > Timeout;
        if (!_hasLogged) Log.Warning($"[SoundOutput] No sound output: {SDL_GetError()}");
        _hasLogged = true;
    }

    public void Close()
    {
        _device?.Dispose();
        _device = null;
    }
}
