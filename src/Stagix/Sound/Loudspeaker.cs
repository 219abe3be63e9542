using System.Diagnostics;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Holds the machine's sound device, if it has one, while somebody may hear the stage. Even silence costs time, and keeps some machines from
/// sleeping.
/// </summary>
internal sealed class Loudspeaker(Mixer mixer)
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private IDisposable? _device;
    private bool _isHanging, _hasTold;

    /// <summary>Looks for a device where there was none: headphones may have come, or another program has let one go.</summary>
    public void Open()
    {
        if (_device != null || _isHanging) return;
        var since = Stopwatch.GetTimestamp();
        _device = SoundDevice.TryOpen(mixer);
        if (_device != null) return;
        // A sound server that hangs holds up the window: once is enough.
        _isHanging = Stopwatch.GetElapsedTime(since) > Patience;
        if (!_hasTold) Log.Warning($"[Loudspeaker] There is no sound: {SDL_GetError()}");
        _hasTold = true;
    }

    public void Close()
    {
        _device?.Dispose();
        _device = null;
    }
}
