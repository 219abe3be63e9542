using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Varnolo.Online;

/// <summary>Asks a public time server for the time, first over IPv4 and then, unless the network is clearly down, over IPv6.</summary>
internal sealed class NtpClient(string server, int port = 123)
{
    private const int PacketSize = 48;
    private const byte ClientRequest = 0x1B, ModeBits = 7, ServerMode = 4;

    /// <summary>Where a reply contains the time at which it was sent: the seconds since 1900, and the fraction of a second in units of 2⁻³² s.</summary>
    private const int SecondsOffset = 40, FractionOffset = 44;

    /// <summary>How far a server can be from a reference clock. Higher numbers, and 0, mean that it isn't synchronised.</summary>
    private const byte MaxStratum = 15;

    private static readonly TimeSpan LookUpTimeout = TimeSpan.FromSeconds(3), ReplyTimeout = TimeSpan.FromSeconds(3);
    private static readonly DateTime Epoch = new(1900, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    public async Task<DateTime> GetNetworkTime()
    {
        Log.Info($"[NtpClient] Resolving DNS for {server} (IPv4)");
        IPAddress[] addresses = [];
        try
        {
            addresses = await LookUp();
            return await Ask(addresses, AddressFamily.InterNetwork, "IPv4");
        }
        catch (Exception ipv4Error)
        {
            Log.Warning($"[NtpClient] IPv4 attempt failed: {ipv4Error.GetType().Name}: {ipv4Error.Message}");
            if (ipv4Error is TimeoutException or SocketException { SocketErrorCode: SocketError.HostUnreachable or SocketError.NetworkUnreachable })
            {
                Log.Warning("[NtpClient] Network appears to be offline, not attempting IPv6");
                throw new InvalidOperationException("Network appears to be offline", ipv4Error);
            }
            try
            {
                return await Ask(addresses, AddressFamily.InterNetworkV6, "IPv6");
            }
            catch (Exception ipv6Error)
            {
                Log.Warning($"[NtpClient] IPv6 attempt failed: {ipv6Error.Message}");
                throw new InvalidOperationException(
                    $"Failed to get network time using both IPv4 and IPv6. IPv4 error: {ipv4Error.Message} IPv6 error: {ipv6Error.Message}", ipv4Error);
            }
        }
    }

    /// <summary>Returns the time at which the server sent its reply. Throws if the reply contains no time.</summary>
    internal static DateTime ReadReply(ReadOnlySpan<byte> reply)
    {
        if (reply.Length < PacketSize || (reply[0] & ModeBits) != ServerMode || reply[1] is 0 or > MaxStratum)
            throw new InvalidDataException("Not a valid response from a time server");
        ulong seconds = BinaryPrimitives.ReadUInt32BigEndian(reply[SecondsOffset..]);
        ulong fraction = BinaryPrimitives.ReadUInt32BigEndian(reply[FractionOffset..]);
        if (seconds == 0) throw new InvalidDataException("The time server is not synchronised");

        // The counter wraps around in 2036, so small values belong to the years after that.
        if (seconds < 1UL << 31) seconds += 1UL << 32;
        var milliseconds = fraction * 1000 >> 32;
        return Epoch.AddMilliseconds(seconds * 1000 + milliseconds);
    }

    private async Task<IPAddress[]> LookUp()
    {
        try
        {
            return await Dns.GetHostAddressesAsync(server).WaitAsync(LookUpTimeout);
        }
        catch (TimeoutException)
        {
            throw new TimeoutException($"DNS resolution for {server} timed out");
        }
    }

    private async Task<DateTime> Ask(IPAddress[] addresses, AddressFamily family, string familyName)
    {
        var address = Array.Find(addresses, address => address.AddressFamily == family)
            ?? throw new InvalidOperationException($"No {familyName} address found for {server}");
        Log.Info($"[NtpClient] Connecting to {address} for {server}");
        using var socket = new Socket(family, SocketType.Dgram, ProtocolType.Udp);
        using var timeout = new CancellationTokenSource(ReplyTimeout);
        await socket.ConnectAsync(address, port, timeout.Token);

        var packet = new byte[PacketSize];
        packet[0] = ClientRequest;
        await socket.SendAsync(packet, timeout.Token);
        var replySize = await socket.ReceiveAsync(packet, timeout.Token);
        // The server doesn't know about any shift of the game's clock, so add it here. Otherwise synchronising would undo it.
        return ReadReply(packet.AsSpan(0, replySize)) + GameClock.Shift;
    }
}
