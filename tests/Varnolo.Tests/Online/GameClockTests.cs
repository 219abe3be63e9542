/*
 * Sets one static shift on the game clock and checks that it reaches the clock's own readings, a
 * timestamp stored by the embedded cloud, and the answer of the NTP client. The time server is a
 * local UDP socket that replies with the real time. Because the shift is static, it outlives the
 * test object, so Dispose sets it back to zero before deleting the folder.
 */
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Varnolo.Core.Utilities;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Tests.Online;

public sealed class GameClockTests : IDisposable
{
    private static readonly TimeSpan Shift = TimeSpan.FromDays(5);

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public void Dispose()
    {
        GameClock.Shift = TimeSpan.Zero;
        TestFolder.Delete(_folder);
    }

    /// <summary>
    /// Removes real time and the shift, leaving the deviation, which may be 30 seconds either way.
    /// Subtracting DateTime values ignores their kind, so callers must pass UTC.
    /// </summary>
    private static void AssertIsShifted(DateTime time) => Assert.InRange((time - DateTime.UtcNow - Shift).Duration(), TimeSpan.Zero, TimeSpan.FromSeconds(30));

    [Fact]
    public async Task Shifting_the_game_clock_shifts_cloud_timestamps_and_time_server_results()
    {
        GameClock.Shift = Shift;
        AssertIsShifted(GameClock.UtcNow);
        AssertIsShifted(GameClock.Now.ToUniversalTime());
        AssertIsShifted(GameClock.Instance.GetUtcNow().UtcDateTime);

        using var cloud = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, "account.json"), new());
        await cloud.Account.SignInAnonymously(Stop);
        var path = CloudPath.Of(FirestoreConstants.UserSavesCollectionName).Child("anna");
        await cloud.Documents.Merge(path, new Dictionary<string, object?> { ["at"] = ServerTime.Now });
        Assert.True((await cloud.Documents.Read(path, Stop)).TryGet<Timestamp>("at", out var at));
        AssertIsShifted(at.ToDateTime());

        using var server = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        // Port 0 lets the system choose a free port, read back below. Binding before the task
        // starts means an early request waits in the socket's buffer.
        server.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        var response = Task.Run(() =>
        {
            EndPoint client = new IPEndPoint(IPAddress.Any, 0);
            server.ReceiveFrom(new byte[48], ref client);
            var reply = new byte[48];
            // Protocol version 3 and server mode, followed by the server's stratum.
            reply[0] = 0x1C;
            reply[1] = 2;
            // The transmit time starts at byte 40, as big-endian seconds since 1900. It is
            // unshifted, so the five days must be added by the client.
            BinaryPrimitives.WriteUInt32BigEndian(reply.AsSpan(40), (uint)(DateTime.UtcNow - new DateTime(1900, 1, 1)).TotalSeconds);
            server.SendTo(reply, client);
        }, Stop);
        AssertIsShifted(await new NtpClient("127.0.0.1", ((IPEndPoint)server.LocalEndPoint!).Port).GetNetworkTime());
        await response;
    }
}
