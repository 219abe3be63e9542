using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Reads the messages that games send, and ends a connection whose calls contain much besides their arguments. The id and
/// name of a call are repeated in the answer, and stay in memory without being counted until the game has received it.
/// </summary>
sealed class StrictProtocol(IOptions<JsonHubProtocolOptions> options, IHttpContextAccessor calls, ConnectionLimits connectionLimits, Presence presence)
    : BoundedProtocol(options, CloudServer.MaxMessageLength)
{
    /// <summary>A connection on which something has been received.</summary>
    /// <param name="all">The incomplete messages of all connections.</param>
    private sealed class Line(MemoryLimit all, HttpContext call) : IDisposable
    {
        private readonly List<IDisposable> _pieces = [];
        private int _length;

        /// <summary>The account that has signed in on the connection, or null.</summary>
        public string? Account => call.Items[Player] as string;

        /// <summary>Records how many bytes of an incomplete message are in memory.</summary>
        public void Hold(int length)
        {
            if (length <= _length) return;
            _pieces.Add(all.Add(Account ?? call.TraceIdentifier, length - _length, ConnectionLimits.FindEnd(call)));
            _length = length;
        }

        public bool CountMessage(RateLimit messages) => messages.TryUse(call.TraceIdentifier, 1);

        public void Dispose()
        {
            foreach (var piece in _pieces) piece.Dispose();
            _pieces.Clear();
            _length = 0;
        }
    }

    /// <summary>The key under which a connection's signed-in account is stored in its items.</summary>
    public const string Player = "player";

    /// <summary>In characters. Games number their calls, and may add the id of the operation to which they belong.</summary>
    private const int MaxAround = 256;

    /// <summary>
    /// Incomplete calls may fill the total memory divided by this. Otherwise clients could fill all of it by
    /// sending only half of a long call.
    /// </summary>
    private const int PartForHalves = 16;

    /// <summary>Every message costs something, even if it is refused unread. On one connection, no game sends a tenth of this.</summary>
    private readonly RateLimit _messages = new("messages", 1000, TimeSpan.FromSeconds(10));

    private readonly MemoryLimit _halves = new((int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / PartForHalves));

    /// <summary>The connections by the binder that the library uses for each of them.</summary>
    private readonly ConditionalWeakTable<IInvocationBinder, Line> _lines = [];

    public override bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        // The library tolerates silence until the first ping. A client that never sends one could leave half a long message here
        // for ever, so the first ping is simulated.
        if (!_lines.TryGetValue(binder, out var line))
        {
            var call = calls.HttpContext!;
            line = new(_halves, call);
            _lines.Add(binder, line);
            call.Response.RegisterForDispose(line);
            message = PingMessage.Instance;
            return true;
        }
        if (!base.TryParseMessage(ref input, binder, out message))
        {
            line.Hold((int)input.Length);
            return false;
        }
        line.Dispose();
        connectionLimits.RecordActivity();
        if (line.Account is { } player) presence.RecordActivity(player);
        if (!IsPlain(message) || !line.CountMessage(_messages)) throw new InvalidDataException("Invalid call");
        return true;
    }

    private static bool IsPlain(HubMessage message) => message switch
    {
        // Each name in there would become a separate object, and messages that don't match a method are expensive to read.
        HubMethodInvocationMessage { StreamIds.Length: > 0 } or StreamInvocationMessage or StreamItemMessage or InvocationBindingFailureMessage => false,
        HubInvocationMessage call => Measure(call) <= MaxAround,
        _ => true,
    };

    private static int Measure(HubInvocationMessage call) =>
        ((call as HubMethodInvocationMessage)?.Target.Length ?? 0)
        + (call.InvocationId?.Length ?? 0)
        + (call.Headers?.Sum(static header => header.Key.Length + header.Value.Length) ?? 0);
}
