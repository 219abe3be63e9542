using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;

namespace Varnolo.Server;

/// <summary>
/// Accepts connections, and pauses while the system has no resources for more of them. The library's own listeners would retry
/// immediately and log nothing, which keeps a processor busy.
/// </summary>
/// <param name="backlog">How many connections may wait until they are accepted.</param>
/// <param name="maxUnread">How many bytes of a connection are buffered before anything reads them.</param>
sealed class SocketListenerFactory(int backlog, int maxUnread, ILogger<SocketListenerFactory> logger) : IConnectionListenerFactory
{
    private sealed class Listener(SocketListenerFactory owner, Socket socket, SocketConnectionContextFactory contextFactory) : IConnectionListener
    {
        public EndPoint EndPoint { get; } = socket.LocalEndPoint!;

        /// <returns>Null if the listener has been closed.</returns>
        public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancellationToken = default)
        {
            while (true)
            {
                try
                {
                    var connection = await socket.AcceptAsync(cancellationToken);
                    if (EndPoint is IPEndPoint) connection.NoDelay = true;
                    return contextFactory.Create(connection);
                }
                catch (Exception exception) when (exception is ObjectDisposedException or SocketException { SocketErrorCode: SocketError.OperationAborted })
                {
                    return null;
                }
                catch (SocketException exception) when (exception.SocketErrorCode is SocketError.TooManyOpenSockets or SocketError.NoBufferSpaceAvailable)
                {
                    owner.LogShortage(exception);
                    await Task.Delay(RetryDelay, cancellationToken);
                }
                catch (SocketException)
                {
                    // The client disconnected before its connection was accepted.
                }
            }
        }

        public ValueTask UnbindAsync(CancellationToken cancellationToken = default)
        {
            socket.Dispose();
            return ValueTask.CompletedTask;
        }

        public ValueTask DisposeAsync()
        {
            socket.Dispose();
            contextFactory.Dispose();
            return ValueTask.CompletedTask;
        }
    }

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(1);

    /// <summary>
    /// How long connections must have been accepted without a failure before another shortage is logged. At the limit, each connection that ends only makes
    /// room for one more, so accepting fails again and again.
    /// </summary>
    private static readonly TimeSpan RecoveryTime = TimeSpan.FromSeconds(10);

    /// <summary>When a connection could last not be accepted. Starts so far in the past that the first shortage is logged.</summary>
    private long _lastShortage = long.MinValue / 2;

    public ValueTask<IConnectionListener> BindAsync(EndPoint endpoint, CancellationToken cancellationToken = default)
    {
        try
        {
            var socket = SocketTransportOptions.CreateDefaultBoundListenSocket(endpoint);
            socket.Listen(backlog);
            return ValueTask.FromResult<IConnectionListener>(new Listener(this, socket, new(new() { MaxReadBufferSize = maxUnread }, logger)));
        }
        catch (SocketException exception) when (exception.SocketErrorCode == SocketError.AddressAlreadyInUse)
        {
            // The library adds the address to the message of this exception.
            throw new AddressInUseException(exception.Message, exception);
        }
    }

    private void LogShortage(SocketException exception)
    {
        var now = Environment.TickCount64;
        var previousShortage = Interlocked.Exchange(ref _lastShortage, now);
        if (now - previousShortage <= RecoveryTime.TotalMilliseconds) return;
        var reason = exception.SocketErrorCode == SocketError.TooManyOpenSockets ? "Too many open files. Raise the limit (\"ulimit -n\")" : exception.Message;
        Log.Warning($"[SocketListenerFactory] Cannot accept more connections: {reason}");
    }
}
