using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Reads the messages that games send, and closes a connection if the id, name or headers of a call are too long. The response repeats the id and the name, and
/// they stay in memory without being counted until the game has received it.
/// </summary>
sealed class StrictProtocol(
    IOptions<JsonHubProtocolOptions> options, IHttpContextAccessor contextAccessor, Reachability reachability, Presence presence)
    : BoundedProtocol(options, CloudServer.MaxMessageLength)
{
    /// <summary>A connection on which something has been received.</summary>
    /// <param name="incompleteMessages">Counts the incomplete messages of all connections.</param>
    private sealed class Connection(MemoryLimit incompleteMessages, HttpContext context) : IDisposable
    {
        private readonly List<IDisposable> _reservations = [];
        private int _reservedLength;

        /// <summary>The account that has signed in on the connection, or null.</summary>
        public string? Account => context.Items[AccountItem] as string;

        /// <summary>Counts an incomplete message.</summary>
        /// <param name="length">How many bytes of the message are in memory.</param>
        public void CountIncomplete(int length)
        {
            if (length <= _reservedLength) return;
            _reservations.Add(incompleteMessages.Add(
                Account ?? context.TraceIdentifier, length - _reservedLength, ConnectionLimits.GetDisconnectAction(context)));
            _reservedLength = length;
        }

        public bool TryCountMessage(RateLimit messageLimit) => messageLimit.TryUse(context.TraceIdentifier, 1);

        /// <summary>Called when the message is complete, and no longer takes up memory here.</summary>
        public void OnMessageComplete()
        {
            foreach (var reservation in _reservations) reservation.Dispose();
            _reservations.Clear();
            _reservedLength = 0;
        }

        public void Dispose() => OnMessageComplete();
    }

    /// <summary>The key under which a connection's signed-in account is stored in its items.</summary>
    public const string AccountItem = "player";

    /// <summary>
    /// The maximum length of everything in a call besides its arguments, in characters. Games number their calls, and may add a
    /// trace id.
    /// </summary>
    private const int MaxMetadataLength = 256;

    /// <summary>
    /// Incomplete messages may take up the total memory divided by this number. Without a limit, clients could fill the memory by sending only half of a
    /// long call.
    /// </summary>
    private const int MemoryDivisor = 16;

    /// <summary>Limits the messages on each connection, because even rejected ones take time. No real game sends a tenth as many.</summary>
    private readonly RateLimit _messageLimit = new("messages", 1000, TimeSpan.FromSeconds(10));

    private readonly MemoryLimit _incompleteMessages = new((int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / MemoryDivisor));

    /// <summary>The connections. Each is identified by the binder that SignalR passes along with its messages.</summary>
    private readonly ConditionalWeakTable<IInvocationBinder, Connection> _connections = [];

    public override bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        if (!_connections.TryGetValue(binder, out var connection))
        {
            AddConnection(binder);
            // SignalR only enforces its timeout after the first ping. A client that never sends one could keep an incomplete message in memory for ever, so
            // simulate the first ping. The game's own first message is read right after it.
            message = PingMessage.Instance;
            return true;
        }
        if (!base.TryParseMessage(ref input, binder, out message))
        {
            connection.CountIncomplete((int)input.Length);
            return false;
        }
        connection.OnMessageComplete();
        reachability.RecordActivity();
        if (connection.Account is { } player) presence.RecordActivity(player);
        if (!IsAllowed(message) || !connection.TryCountMessage(_messageLimit)) throw new InvalidDataException("Invalid call or too many messages");
        return true;
    }

    private void AddConnection(IInvocationBinder binder)
    {
        var context = contextAccessor.HttpContext!;
        var connection = new Connection(_incompleteMessages, context);
        _connections.Add(binder, connection);
        context.Response.RegisterForDispose(connection);
    }

    private static bool IsAllowed(HubMessage message) => message switch
    {
        // Reject messages with stream ids, because each id would create an object, and messages that don't match a method, because they are expensive to read.
        HubMethodInvocationMessage { StreamIds.Length: > 0 } or StreamInvocationMessage or StreamItemMessage or InvocationBindingFailureMessage => false,
        HubInvocationMessage call => GetMetadataLength(call) <= MaxMetadataLength,
        _ => true,
    };

    private static int GetMetadataLength(HubInvocationMessage call) =>
        ((call as HubMethodInvocationMessage)?.Target.Length ?? 0)
        + (call.InvocationId?.Length ?? 0)
        + (call.Headers?.Sum(static header => header.Key.Length + header.Value.Length) ?? 0);
}
