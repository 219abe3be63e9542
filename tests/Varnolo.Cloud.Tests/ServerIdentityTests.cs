/*
 * Checks how server addresses are parsed and matched, and how a running server proves its
 * identity. The theories call ServerAddress, OwnAddresses and the ChunkedText converter directly
 * with rows of input and expected results. The last test starts a CloudServer over HTTPS with a
 * generated three-level certificate chain, signs in through SignalR, and then tries refused names
 * and another HTTP version. Its files go into a temporary folder that belongs to one test case,
 * because xUnit creates a new instance for each case and disposes it afterwards.
 */
using System.Net;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text.Json;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.SignalR.Client;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Server;

namespace Varnolo.Tests.Online;

/// <summary>How a server proves its identity, and which addresses it accepts as its own.</summary>
public sealed class ServerIdentityTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    public void Dispose() => TestFolder.Delete(_folder);

    [Theory]
    // The address that the game connected to, the server's local address, the game's own address, and whether the server accepts the connection.
    [InlineData("192.168.0.7:5170", "192.168.0.7", "192.168.0.8", true)]
    [InlineData("192.168.0.9:5170", "192.168.0.7", "192.168.0.8", false)]
    [InlineData("192.168.0.7:5170/\nelsewhere.example", "192.168.0.7", "192.168.0.8", false)]
    [InlineData("192.168.0.7:80", "192.168.0.7", "192.168.0.8", false)]
    [InlineData("192.168.0.7:5170", "192.168.0.7", "203.0.113.1", false)]
    [InlineData("203.0.113.7:5170", "203.0.113.7", "203.0.113.1", true)]
    [InlineData("localhost:5170", "127.0.0.1", "127.0.0.1", true)]
    [InlineData("localhost:5170", "127.0.0.1", "127.0.0.1", false, "varnolo.example")]
    [InlineData("varnolo.example", "127.0.0.1", "203.0.113.1", true, "varnolo.example")]
    [InlineData("elsewhere.example", "127.0.0.1", "203.0.113.1", false, "varnolo.example")]
    [InlineData("xn--mnchen-3ya.example", "127.0.0.1", "203.0.113.1", true, "münchen.example")]
    [InlineData("münchen.example", "127.0.0.1", "203.0.113.1", true, "xn--mnchen-3ya.example")]
    [InlineData("[2001:db8::7]:5170", "127.0.0.1", "203.0.113.1", true, "[2001:db8::7]:5170")]
    // This isn't a valid host name.
    [InlineData("\u0378", "192.168.0.7", "203.0.113.1", false)]
    public void A_server_accepts_only_connections_to_its_own_addresses(
        string calledAddress, string serverAddress, string gameAddress, bool isAccepted, string? configuredAddress = null)
    {
        // The request's own host is the same in all rows, so the differing results come from the
        // called address, the connection and the configured address.
        var context = new DefaultHttpContext { Request = { Scheme = "http", Host = new("varnolo.example") } };
        context.Connection.LocalIpAddress = IPAddress.Parse(serverAddress);
        context.Connection.LocalPort = 5170;
        context.Connection.RemoteIpAddress = IPAddress.Parse(gameAddress);
        Assert.Equal(isAccepted, new OwnAddresses(ServerAddress.Parse(configuredAddress), null).Contains(calledAddress, context));
    }

    [Theory]
    // Servers listen on these two addresses to be reached at all others, and players might enter them.
    [InlineData("0.0.0.0:5170")]
    [InlineData("http://[::]:5170")]
    [InlineData("http//192.168.0.7:5170")]
    [InlineData("https//games.example")]
    [InlineData("http:/192.168.0.7:5170")]
    [InlineData("http:192.168.0.7:5170")]
    [InlineData("htp://192.168.0.7:5170")]
    [InlineData("192.168. 0.7")]
    [InlineData("192.168.7")]
    [InlineData("192,168,0,7")]
    public void Games_reject_addresses_that_cannot_be_right(string address) => Assert.Null(ServerAddress.Parse(address));

    [Theory]
    [InlineData("203.0.113.7", true)]
    [InlineData("192.168.0.7,http://[2001:db8::7]:5170", true)]
    [InlineData("https://203.0.113.7", false)]
    [InlineData("192.168.0.7:5170", false)]
    [InlineData("localhost", false)]
    public void Addresses_on_the_internet_need_https(string address, bool lacksHttps) => Assert.Equal(lacksHttps, ServerAddress.Parse(address)!.LacksHttps);

    /// <summary>
    /// The quotes need escaping in JSON, and their number shifts the surrogate pairs: the first
    /// pair starts at index 1 for length 0, but at 4097 for length 4096.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(4095)]
    [InlineData(4096)]
    [InlineData(100_000)]
    public void Text_written_in_chunks_is_read_back_unchanged(int length)
    {
        // Somewhere in this text, the border between two chunks splits a surrogate pair.
        var text = new string('"', length) + string.Concat(Enumerable.Repeat("é😀", 3000));
        var options = new JsonSerializerOptions { Converters = { new ChunkedText() } };
        Assert.Equal(text, JsonSerializer.Deserialize<string>(JsonSerializer.Serialize(text, options), options));
    }

    [Fact]
    public async Task Https_sends_the_whole_certificate_chain()
    {
        // All three certificates share this period, from yesterday to tomorrow. An issued
        // certificate must not outlast its issuer, or CertificateRequest.Create throws.
        var start = DateTimeOffset.UtcNow.AddDays(-1);
        var end = start.AddDays(2);
        using var root = CreateCertificate("Authority", null);
        using var intermediate = CreateCertificate("Between", root);
        using var leaf = CreateCertificate("localhost", intermediate);
        var file = Path.Combine(_folder, "server.pem");
        // The root is left out of the file. The client knows only the root, so it depends on the
        // server to send the intermediate along with the leaf.
        string[] parts = [leaf.ExportCertificatePem(), intermediate.ExportCertificatePem(), leaf.GetECDsaPrivateKey()!.ExportPkcs8PrivateKeyPem()];
        File.WriteAllLines(file, parts);
        // Port 0 lets the system pick a free port, which is then read from the server's addresses.
        await using var server = await CloudServer.Start(new(["https://127.0.0.1:0"], File: Path.Combine(_folder, "https.db"), Certificate: file));
        var port = new Uri(server.Addresses.First()).Port;
        await using var connection = new HubConnectionBuilder().WithUrl($"https://localhost:{port}{CloudWire.Route}", options =>
        {
            // Negotiation would be a separate HTTP request that the socket's certificate callback
            // doesn't cover, so it would fail on the unknown root. SignalR allows skipping it only
            // with WebSockets as the sole transport.
            options.SkipNegotiation = true;
            options.Transports = HttpTransportType.WebSockets;
            options.WebSocketConfiguration = socket => socket.RemoteCertificateValidationCallback = (_, certificate, chain, _) =>
            {
                // With custom root trust, the machine's own root certificates don't count. The
                // chain is then built again under this policy, and that result decides.
                chain!.ChainPolicy.TrustMode = X509ChainTrustMode.CustomRootTrust;
                chain.ChainPolicy.CustomTrustStore.Add(root);
                return chain.Build((X509Certificate2)certificate!);
            };
        }).Build();
        // This is where an incomplete chain would fail the test, since the callback would return
        // false and the connection wouldn't start.
        await connection.StartAsync(Stop);
        using var key = AccountKey.Create();
        // The signature covers both this challenge and the address that the client called, and the
        // same address is also sent with the sign-in.
        var challenge = await connection.InvokeAsync<string>(CloudWire.Greet, Stop);
        // The server takes its name from the certificate.
        Assert.Equal(key.Account, CloudWire.ReadResponse(await connection.InvokeAsync<string>(
            CloudWire.SignIn, key.PublicKey, key.Sign(challenge, $"localhost:{port}"), $"localhost:{port}", Stop)));
        // Another host covered by the same wildcard is a different server, and an invalid name is rejected in the same way.
        foreach (var host in (string[])["neighbour.example", "-"])
        {
            // A refusal arrives as an ordinary return value, so this call doesn't throw.
            // ReadResponse turns it into the CloudException.
            var refusal = await connection.InvokeAsync<string>(CloudWire.SignIn, key.PublicKey, "", $"{host}:{port}", Stop);
            Assert.Contains("--name", Assert.Throws<CloudException>(() => CloudWire.ReadResponse(refusal)).Message);
        }

        // A single HTTP/2 connection could carry a hundred requests but would be counted as one.
        using var browser = new HttpClient(new HttpClientHandler { ServerCertificateCustomValidationCallback = static (_, _, _, _) => true });
        // The default version policy permits a lower version, so the request still succeeds when
        // the server offers only HTTP/1.1, and the response shows which one was agreed.
        using var request = new HttpRequestMessage(HttpMethod.Get, server.Addresses.First()) { Version = HttpVersion.Version20 };
        using var response = await browser.SendAsync(request, Stop);
        Assert.Equal(HttpVersion.Version11, response.Version);

        X509Certificate2 CreateCertificate(string name, X509Certificate2? authority)
        {
            using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
            var request = new CertificateRequest($"CN={name}", key, HashAlgorithmName.SHA256);
            // Everything but the localhost leaf is marked as an authority, as "Authority" and
            // "Between" must be to issue the next certificate.
            request.CertificateExtensions.Add(new X509BasicConstraintsExtension(name != "localhost", false, 0, critical: true));
            var names = new SubjectAlternativeNameBuilder();
            names.AddDnsName(name);
            names.AddDnsName("*.example");
            request.CertificateExtensions.Add(names.Build());
            if (authority == null) return request.CreateSelfSigned(start, end);
            // The name's length makes the serial number, such as [1, 7] for "Between" and [1, 9]
            // for "localhost".
            using var certificate = request.Create(authority, start, end, [1, (byte)name.Length]);
            // Create returns a certificate without its private key, which is needed to sign the
            // next one or to be exported to the file.
            return certificate.CopyWithPrivateKey(key);
        }
    }
}
