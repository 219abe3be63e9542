using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Reads what games send, and ends a line on which there is much around what a call is about. Its id and name are said again in
/// the answer, and all of it lies in the memory until that is taken, where nobody counts it.
/// </summary>
sealed class PlainCalls(IOptions<JsonHubProtocolOptions> options, IHttpContextAccessor calls, Lines lines, Presence presence)
    : BoundedProtocol(options, CloudServer.LargestMessage)
{
    /// <summary>A line on which something has been said.</summary>
    /// <param name="all">What lies on all lines.</param>
    private sealed class Line(Untaken all, HttpContext call) : IDisposable
    {
        private readonly List<IDisposable> _pieces = [];
        private int _length;

        /// <summary>Who has signed in there.</summary>
        public string? Account => call.Items[Player] as string;

        /// <summary>So many bytes of a call lie here.</summary>
        public void Hold(int length)
        {
            if (length <= _length) return;
            _pieces.Add(all.Add(Account ?? call.TraceIdentifier, length - _length, Lines.FindEnd(call)));
            _length = length;
        }

        public bool CountMessage(Allowance messages) => messages.TryUse(call.TraceIdentifier, 1);

        public void Dispose()
        {
            foreach (var piece in _pieces) piece.Dispose();
            _pieces.Clear();
            _length = 0;
        }
    }

    /// <summary>Under this name stands, among what is known of a line, who has signed in there.</summary>
    public const string Player = "player";

    /// <summary>So many letters. Games number their calls, and may say by which longer piece of work they were made.</summary>
    private const int MostAround = 256;

    /// <summary>Of the memory, calls may fill so much that are still on their way. Whoever says only half of a long one would have it lie here.</summary>
    private const int PartForHalves = 16;

    /// <summary>Each message costs something, also one that is refused unread. On one line, no game says a tenth of this.</summary>
    private readonly Allowance _messages = new("messages", 1000, TimeSpan.FromSeconds(10));

    private readonly Untaken _halves = new((int)Math.Min(int.MaxValue, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / PartForHalves));

    /// <summary>By what stands for each of them here.</summary>
    private readonly ConditionalWeakTable<IInvocationBinder, Line> _lines = [];

    public override bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        // The library minds no silence before a first ping. Whoever never sends one could leave half a long message here for ever.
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
        lines.Hear();
        if (line.Account is { } player) presence.Hear(player);
        if (!IsPlain(message) || !line.CountMessage(_messages)) throw new InvalidDataException("No game calls like that");
        return true;
    }

    private static bool IsPlain(HubMessage message) => message switch
    {
        // Each name in there would become an object of its own, and what does not fit a call is dear to read.
        HubMethodInvocationMessage { StreamIds.Length: > 0 } or StreamInvocationMessage or StreamItemMessage or InvocationBindingFailureMessage => false,
        HubInvocationMessage call => Measure(call) <= MostAround,
        _ => true,
    };

    private static int Measure(HubInvocationMessage call) =>
        ((call as HubMethodInvocationMessage)?.Target.Length ?? 0)
        + (call.InvocationId?.Length ?? 0)
        + (call.Headers?.Sum(static header => header.Key.Length + header.Value.Length) ?? 0);
}
