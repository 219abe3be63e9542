using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// The protocol between a game and a server. Neither trusts the other: a message that is too long to be parsed, or of an
/// unknown type, closes the connection.
/// </summary>
/// <param name="maxLength">The maximum length of a message in bytes.</param>
internal class BoundedProtocol(IOptions<JsonHubProtocolOptions> options, int maxLength) : IHubProtocol
{
    private const byte RecordSeparator = 0x1e;

    private readonly JsonHubProtocol _json = new(options);

    public string Name => _json.Name;
    public int Version => _json.Version;
    public TransferFormat TransferFormat => _json.TransferFormat;

    public bool IsVersionSupported(int version) => _json.IsVersionSupported(version);

    public virtual bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        // Only check the first message, because the input may already contain the next ones.
        var length = input.Length;
        if (length > maxLength && (input.PositionOf(RecordSeparator) is not { } end || input.Slice(0, end).Length > maxLength))
            throw new InvalidDataException("The message is too long");
        if (_json.TryParseMessage(ref input, binder, out message)) return true;
        // If input was consumed, the message has an unknown type. If this returned false, the library would parse it again whenever more data arrives.
        return input.Length == length ? false : throw new InvalidDataException("Unknown message");
    }

    public void WriteMessage(HubMessage message, IBufferWriter<byte> output) => _json.WriteMessage(message, output);

    public ReadOnlyMemory<byte> GetMessageBytes(HubMessage message) => _json.GetMessageBytes(message);
}
