namespace Varnolo.Server;

/// <summary>
/// Counts the WebSocket frames that games send. The library handles pings, pongs and empty messages itself, so
/// nothing behind it could count them.
/// </summary>
sealed class Frames
{
    /// <summary>The number of bytes between a frame's length and its content.</summary>
    private const int Mask = 4;

    /// <summary>Only the frame's type has been read.</summary>
    private bool _isBegun;

    /// <summary>The number of bytes that are still missing of a longer frame's length.</summary>
    private int _lengthBytes;

    private long _length;

    /// <summary>The number of bytes until the next frame.</summary>
    private long _rest;

    /// <param name="heard">The bytes that follow those of the last call.</param>
    /// <returns>The number of frames that begin in them.</returns>
    public int Count(ReadOnlySpan<byte> heard)
    {
        var frames = 0;
        while (!heard.IsEmpty)
        {
            var known = 1;
            if (_rest > 0)
            {
                known = (int)Math.Min(_rest, heard.Length);
                _rest -= known;
            }
            else if (_lengthBytes > 0)
            {
                _length = _length << 8 | heard[0];
                if (--_lengthBytes == 0) _rest = _length + Mask;
            }
            else if (_isBegun)
            {
                _isBegun = false;
                _length = 0;
                _lengthBytes = (heard[0] & 127) switch { 127 => 8, 126 => 2, _ => 0 };
                if (_lengthBytes == 0) _rest = (heard[0] & 127) + Mask;
            }
            else
            {
                _isBegun = true;
                frames++;
            }
            heard = heard[known..];
        }
        return frames;
    }
}
