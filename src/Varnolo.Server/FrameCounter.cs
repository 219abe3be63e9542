namespace Varnolo.Server;

/// <summary>
/// Counts the WebSocket frames that games send. This must happen before the library reads them, because it handles pings, pongs and empty messages itself.
/// </summary>
sealed class FrameCounter
{
    /// <summary>The number of bytes between a frame's length and its content.</summary>
    private const int MaskLength = 4;

    /// <summary>Whether a frame's type has been read, but nothing after it.</summary>
    private bool _hasReadType;

    /// <summary>How many bytes of a long frame's length are still missing.</summary>
    private int _missingLengthBytes;

    private long _contentLength;

    /// <summary>The number of bytes until the next frame.</summary>
    private long _bytesToNextFrame;

    /// <param name="received">The bytes that follow those of the last call.</param>
    /// <returns>The number of frames that begin in them.</returns>
    public int Count(ReadOnlySpan<byte> received)
    {
        var frames = 0;
        while (!received.IsEmpty)
        {
            var readBytes = 1;
            if (_bytesToNextFrame > 0)
            {
                readBytes = (int)Math.Min(_bytesToNextFrame, received.Length);
                _bytesToNextFrame -= readBytes;
            }
            else if (_missingLengthBytes > 0)
            {
                _contentLength = _contentLength << 8 | received[0];
                if (--_missingLengthBytes == 0) _bytesToNextFrame = _contentLength + MaskLength;
            }
            else if (_hasReadType)
            {
                _hasReadType = false;
                _contentLength = 0;
                // 126 and 127 mean that the length is in the next two or eight bytes.
                _missingLengthBytes = (received[0] & 127) switch { 127 => 8, 126 => 2, _ => 0 };
                if (_missingLengthBytes == 0) _bytesToNextFrame = (received[0] & 127) + MaskLength;
            }
            else
            {
                _hasReadType = true;
                frames++;
            }
            received = received[readBytes..];
        }
        return frames;
    }
}
