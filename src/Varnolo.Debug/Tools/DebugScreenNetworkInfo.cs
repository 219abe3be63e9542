/*
 * Contains two independent screens for checking the network. The first keeps the host name, the
 * availability and the interfaces in fields, which UpdateData fills when the screen is enabled or
 * the button is clicked, so that drawing doesn't query the system in each frame. The second sends
 * one ping at a time: SendPing awaits the reply while DrawGUI continues to run, and both
 * communicate through _status and _isWaiting.
 */
using System.Net.NetworkInformation;
using System.Numerics;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Tools;

/// <summary>Shows the machine's name and network interfaces.</summary>
internal sealed class DebugScreenNetworkInfo : DebugScreen
{
    private string _hostName = "";
    private bool _isNetworkAvailable;
    private NetworkInterface[] _nics = [];

    public override string GetName() => "Info/Network";

    /// <summary>Returns the machine's name, including its domain if it has one.</summary>
    public static string GetLocalhostFqdn()
    {
        var machine = IPGlobalProperties.GetIPGlobalProperties();
        // Without a domain the joined text ends in a dot, which Trim removes: "pc." becomes "pc".
        return $"{machine.HostName}.{machine.DomainName}".Trim('.');
    }

    public override void DrawGUI(int width, int height)
    {
        if (Gui.Button("Grab Network Info")) UpdateData();
        Gui.Label($"Host Name: {_hostName}\nIs Network Available: {_isNetworkAvailable}");
        for (var i = 0; i < _nics.Length; i++)
        {
            var status = _nics[i].OperationalStatus;
            Vector4? color = status switch
            {
                OperationalStatus.Up => Gui.Green,
                OperationalStatus.Down => Gui.Red,
                _ => null,
            };
            Gui.Label($"NIC{i}: '{_nics[i].Name}' - {status}", color);
        }
    }

    public void UpdateData()
    {
        _hostName = GetLocalhostFqdn();
        _isNetworkAvailable = NetworkInterface.GetIsNetworkAvailable();
        _nics = NetworkInterface.GetAllNetworkInterfaces();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        UpdateData();
    }
}

/// <summary>Sends a single ping without blocking the game.</summary>
internal sealed class DebugScreenPing : DebugScreen
{
    /// <summary>
    /// The largest buffer that the Ping class accepts.
    /// </summary>
    private const int MaxBytes = 65_500;

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private string _address = "127.0.0.1", _status = "";
    private bool _allowFragmented, _isWaiting;
    private int _timeToLive = 64, _bufferSize = 1024;

    public override string GetName() => "Tool/Ping";

    public override void DrawGUI(int width, int height)
    {
        Gui.Field("IP", ref _address, 220);
        Gui.Toggle("Allow Fragment", ref _allowFragmented);
        Gui.Number("TTL (Max Hops)", ref _timeToLive);
        // Keeps the size valid while it is edited: 0 becomes 1, and 70000 becomes 65500.
        if (Gui.Number("Buffer Size", ref _bufferSize)) _bufferSize = Math.Clamp(_bufferSize, 1, MaxBytes);
        // The button is disabled during a ping, so two replies can't compete for _status.
        if (Gui.Button("Ping", isEnabled: !_isWaiting)) SendPing();
        Gui.Paragraph(_status);
    }

    private static string Describe(PingReply reply)
    {
        // The other properties only describe a successful reply, so a failed one is reduced to its
        // status.
        if (reply.Status != IPStatus.Success) return $"Status: {reply.Status}";
        string[] lines =
        [
            $"Status: {reply.Status}",
            $"Address: {reply.Address}",
            $"RoundTrip time: {reply.RoundtripTime}",
            $"Time to live: {reply.Options?.Ttl}",
            $"Don't fragment: {reply.Options?.DontFragment}",
            $"Buffer size: {reply.Buffer.Length}",
        ];
        return string.Join('\n', lines);
    }

    private async void SendPing()
    {
        // Set before the first await, so the button is already disabled when the next frame is
        // drawn.
        _isWaiting = true;
        _status = "Waiting for a reply…";
        try
        {
            using var ping = new Ping();
            // This is inside the try block because PingOptions throws if the time to live is 0 or
            // less. The user then sees the message in _status.
            var options = new PingOptions(_timeToLive, dontFragment: !_allowFragmented);
            var reply = await ping.SendPingAsync(_address, Timeout, new byte[_bufferSize], options);
            _status = Describe(reply);
        }
        catch (Exception failure)
        {
            // Ping wraps failures in a PingException, so the innermost exception has the useful
            // message. Catching everything matters here, because nobody can await an async void
            // method, and _isWaiting must be reset afterwards.
            _status = $"Error: {failure.GetBaseException().Message}";
        }
        _isWaiting = false;
    }
}
