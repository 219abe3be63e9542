using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.SignalR;
using Microsoft.AspNetCore.SignalR.Protocol;
using Microsoft.Extensions.Options;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// What goes over the line between a game and a server. Neither trusts the other: a message that is too long to be taken apart,
/// or of a kind that nobody knows, ends the line.
/// </summary>
/// <param name="longest">So many bytes a message may have.</param>
internal class BoundedProtocol(IOptions<JsonHubProtocolOptions> options, int longest) : IHubProtocol
{
    private const byte End = 0x1e;

    private readonly JsonHubProtocol _json = new(options);

    public string Name => _json.Name;
    public int Version => _json.Version;
    public TransferFormat TransferFormat => _json.TransferFormat;

    public bool IsVersionSupported(int version) => _json.IsVersionSupported(version);

    public virtual bool TryParseMessage(ref ReadOnlySequence<byte> input, IInvocationBinder binder, [NotNullWhen(true)] out HubMessage? message)
    {
        // Others may follow it already.
        var length = input.Length;
        if (length > longest && (input.PositionOf(End) is not { } end || input.Slice(0, end).Length > longest))
            throw new InvalidDataException("The message is too long");
        if (_json.TryParseMessage(ref input, binder, out message)) return true;
        // The library would read a whole one of an unknown kind again with each piece of the next.
        return input.Length == length ? false : throw new InvalidDataException("Nobody knows such a message");
    }

    public void WriteMessage(HubMessage message, IBufferWriter<byte> output) => _json.WriteMessage(message, output);

    public ReadOnlyMemory<byte> GetMessageBytes(HubMessage message) => _json.GetMessageBytes(message);
}
