using Microsoft.AspNetCore.Http.Features;

namespace Varnolo.Server;

/// <summary>
/// Limits what is received on a connection. Games send little before they sign in, but the library would buffer half a
/// megabyte for each connection before the server sees any of it. It also answers any number of pings without reporting them.
/// </summary>
/// <param name="isGuest">Returns whether no player has signed in yet.</param>
/// <param name="tryCountFrames">Counts this many more frames. Returns false if there are too many.</param>
sealed class LimitedStream(Stream stream, Func<bool> isGuest, Func<int, bool> tryCountFrames) : Stream
{
    /// <summary>Limits the connection as soon as it is upgraded from HTTP.</summary>
    public sealed class Upgrade(IHttpUpgradeFeature upgrade, Func<bool> isGuest, Func<int, bool> tryCountFrames) : IHttpUpgradeFeature
    {
        public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

        public async Task<Stream> UpgradeAsync() => new LimitedStream(await upgrade.UpgradeAsync(), isGuest, tryCountFrames);
    }

    /// <summary>How much a client may send before it has signed in, which is several times what a game sends.</summary>
    private const int MaxGuestBytes = 4 * 1024;

    private readonly FrameCounter _frameCounter = new();
    private long _receivedBytes;

    public override bool CanRead => true;
    public override bool CanWrite => true;
    public override bool CanSeek => false;
    public override long Length => throw new NotSupportedException();
    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

    public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
    {
        var length = await stream.ReadAsync(buffer, cancellationToken);
        _receivedBytes += length;
        if (_receivedBytes > MaxGuestBytes && isGuest()) throw new IOException("Too much data before signing in");
        var frames = _frameCounter.Count(buffer.Span[..length]);
        if (frames > 0 && !tryCountFrames(frames)) throw new IOException("Too many frames");
        return length;
    }

    public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) =>
        stream.WriteAsync(buffer, cancellationToken);

    public override Task FlushAsync(CancellationToken cancellationToken) => stream.FlushAsync(cancellationToken);

    public override void Flush() => stream.Flush();

    public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing) stream.Dispose();
        base.Dispose(disposing);
    }
}
