using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;

namespace Varnolo.Server;

/// <summary>
/// Reads what games send, and ends a line on which a call's own id or name is long. Both are said again in the answer and lie in
/// the memory with it until it is taken, where nobody counts them.
/// </summary>
sealed class PlainCalls(IOptions<JsonHubProtocolOptions> options) : IHubProtocol
{
    /// <summary>Games number their calls.</summary>
    private const int LongestName = 64;

    private readonly JsonHubProtocol _json = new(options);

    public string Name => _json.Name;
    public int Version => _json.Version;
    public TransferFormat TransferFormat => _json.TransferFormat;

    public bool IsVersionSupported(int version) => _json.IsVersionSupported(version);

    public bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        if (!_json.TryParseMessage(ref input, binder, out message)) return false;
        if (message is HubInvocationMessage { InvocationId.Length: > LongestName } or HubInvocationMessage { Headers.Count: > 0 }
                or HubMethodInvocationMessage { Target.Length: > LongestName } or InvocationBindingFailureMessage { Target.Length: > LongestName })
            throw new InvalidDataException("No game calls like that");
        return true;
    }

    public void WriteMessage(HubMessage message, IBufferWriter<byte> output) => _json.WriteMessage(message, output);

    public ReadOnlyMemory<byte> GetMessageBytes(HubMessage message) => _json.GetMessageBytes(message);
}
