using Microsoft.AspNetCore.Http.Features;

namespace Varnolo.Server;

/// <summary>
/// Limits what is received on a connection. Games send little before they sign in, but the library would buffer half a
/// megabyte for each connection before the server sees any of it. It also answers any number of pings without reporting them.
/// </summary>
/// <param name="isGuest">Whether no player has signed in yet.</param>
/// <param name="tryUse">Returns whether this many more frames may arrive.</param>
sealed class LimitedStream(Stream line, Func<bool> isGuest, Func<int, bool> tryUse) : Stream
{
    /// <summary>Limits the connection as soon as it is upgraded from HTTP.</summary>
    public sealed class Upgrade(IHttpUpgradeFeature web, Func<bool> isGuest, Func<int, bool> tryUse) : IHttpUpgradeFeature
    {
        public bool IsUpgradableRequest => web.IsUpgradableRequest;

        public async Task<Stream> UpgradeAsync() => new LimitedStream(await web.UpgradeAsync(), isGuest, tryUse);
    }

    /// <summary>In bytes. Several times what a game sends before it has signed in.</summary>
    private const int MaxOfGuest = 4 * 1024;

    private readonly Frames _frames = new();
    private long _heard;

    public override bool CanRead => true;
    public override bool CanWrite => true;
    public override bool CanSeek => false;
    public override long Length => throw new NotSupportedException();
    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

    public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
    {
        var length = await line.ReadAsync(buffer, cancellationToken);
        _heard += length;
        if (_heard > MaxOfGuest && isGuest()) throw new IOException("Too much data before signing in");
        if (_frames.Count(buffer.Span[..length]) is > 0 and var frames && !tryUse(frames)) throw new IOException("Too many frames");
        return length;
    }

    public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) => line.WriteAsync(buffer, cancellationToken);

    public override Task FlushAsync(CancellationToken cancellationToken) => line.FlushAsync(cancellationToken);

    public override void Flush() => line.Flush();

    public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        if (disposing) line.Dispose();
        base.Dispose(disposing);
    }
}
