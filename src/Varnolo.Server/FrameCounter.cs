namespace Varnolo.Server;

/// <summary>
/// Counts the WebSocket frames that games send. This must happen before the library reads them, because it handles pings, pongs and empty messages itself.
/// </summary>
sealed class FrameCounter
{
    /// <summary>The parts of a frame, in their order.</summary>
    private enum Part
    {
        Type,

        /// <summary>One byte with the length of the content, or with the size of the next part.</summary>
        Length,
        LongLength,
        Content,
    }

    /// <summary>The number of bytes between a frame's length and its content.</summary>
    private const int MaskLength = 4;

    private Part _next;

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
            if (_next == Part.Content)
            {
                received = received[SkipContent(received.Length)..];
                continue;
            }
            if (_next == Part.Type) frames++;
            ReadHeader(received[0]);
            received = received[1..];
        }
        return frames;
    }

    private void ReadHeader(byte value)
    {
        switch (_next)
        {
            case Part.Type:
                _next = Part.Length;
                break;
            case Part.Length:
                // The highest bit only says that the content is masked.
                _contentLength = value & 127;
                // 126 and 127 mean that the length is in the next two or eight bytes.
                _missingLengthBytes = _contentLength switch { 127 => 8, 126 => 2, _ => 0 };
                if (_missingLengthBytes == 0)
                {
                    BeginContent();
                    break;
                }
                _contentLength = 0;
                _next = Part.LongLength;
                break;
            case Part.LongLength:
                _contentLength = _contentLength << 8 | value;
                _missingLengthBytes--;
                if (_missingLengthBytes == 0) BeginContent();
                break;
        }
    }

    private void BeginContent()
    {
        _bytesToNextFrame = _contentLength + MaskLength;
        // The length is negative if a client has sent one that is too large for any frame.
        _next = _bytesToNextFrame > 0 ? Part.Content : Part.Type;
    }

    /// <returns>How many of the available bytes belong to the content.</returns>
    private int SkipContent(int availableBytes)
    {
        var skippedBytes = (int)Math.Min(_bytesToNextFrame, availableBytes);
        _bytesToNextFrame -= skippedBytes;
        if (_bytesToNextFrame == 0) _next = Part.Type;
        return skippedBytes;
    }
}
