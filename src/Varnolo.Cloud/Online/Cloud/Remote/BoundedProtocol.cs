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
        var length = input.Length;
        // Only the first message counts, because the input may already contain the next ones.
        var isTooLong = length > maxLength && (input.PositionOf(RecordSeparator) is not { } end || input.Slice(0, end).Length > maxLength);
        if (isTooLong) throw new InvalidDataException("The message is too long");
        if (_json.TryParseMessage(ref input, binder, out message)) return true;
        // A message of an unknown type is consumed without a result. If this returned false, the library would parse it again whenever more data arrives.
        if (input.Length != length) throw new InvalidDataException("Unknown message");
        return false;
    }

    public void WriteMessage(HubMessage message, IBufferWriter<byte> output) => _json.WriteMessage(message, output);

    public ReadOnlyMemory<byte> GetMessageBytes(HubMessage message) => _json.GetMessageBytes(message);
}
