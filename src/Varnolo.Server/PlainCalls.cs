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
sealed class PlainCalls(IOptions<JsonHubProtocolOptions> options) : BoundedProtocol(options, CloudServer.LargestMessage)
{
    /// <summary>So many letters. Games number their calls, and may say by which longer piece of work they were made.</summary>
    private const int MostAround = 1024;

    /// <summary>The lines on which something has been said, by what stands for each of them here.</summary>
    private readonly ConditionalWeakTable<IInvocationBinder, PlainCalls> _lines = [];

    public override bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        // The library minds no silence before a first ping. Whoever never sends one could leave half a long message here for ever.
        if (!_lines.TryGetValue(binder, out _))
        {
            _lines.Add(binder, this);
            message = PingMessage.Instance;
            return true;
        }
        if (!base.TryParseMessage(ref input, binder, out message)) return false;
        if (!IsPlain(message)) throw new InvalidDataException("No game calls like that");
        return true;
    }

    private static bool IsPlain(HubMessage message) => message switch
    {
        // Each name in there would become an object of its own.
        HubMethodInvocationMessage { StreamIds.Length: > 0 } or StreamInvocationMessage or StreamItemMessage => false,
        HubInvocationMessage call => Measure(call) <= MostAround,
        _ => true,
    };

    private static int Measure(HubInvocationMessage call)
    {
        var name = call switch
        {
            HubMethodInvocationMessage known => known.Target,
            InvocationBindingFailureMessage unknown => unknown.Target,
            _ => "",
        };
        return name.Length + (call.InvocationId?.Length ?? 0) + (call.Headers?.Sum(static header => header.Key.Length + header.Value.Length) ?? 0);
    }
}
