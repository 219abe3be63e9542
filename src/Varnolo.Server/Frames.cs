namespace Varnolo.Server;

/// <summary>
/// Counts the frames that games send. Pings, answers to them and empty texts end in the library, so nobody behind it could do that.
/// </summary>
sealed class Frames
{
    /// <summary>So many bytes lie between a frame's length and what it says.</summary>
    private const int Mask = 4;

    /// <summary>Its kind is known, and nothing else.</summary>
    private bool _isBegun;

    /// <summary>So many bytes of a longer frame's length are still to come.</summary>
    private int _lengthBytes;

    private long _length;

    /// <summary>So many bytes follow until the next frame.</summary>
    private long _rest;

    /// <param name="heard">What follows what came last time.</param>
    /// <returns>How many begin in it.</returns>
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
