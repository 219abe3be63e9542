using System.Net;
using System.Net.NetworkInformation;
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
        return $"{machine.HostName}.{machine.DomainName}".Trim('.');
    }

    public static string GetHostString()
    {
        try
        {
            return $"{GetLocalhostFqdn()}({Dns.GetHostAddresses(Dns.GetHostName())[0]})";
        }
        catch (Exception)
        {
            return $"{GetLocalhostFqdn()}({IPAddress.Loopback})";
        }
    }

    public override void DrawGUI(int width, int height)
    {
        if (Gui.Button("Grab Network Info")) UpdateData();
        Gui.Label($"Host Name: {_hostName}\nIs Network Available: {_isNetworkAvailable}");
        for (var i = 0; i < _nics.Length; i++)
        {
            var status = _nics[i].OperationalStatus;
            Gui.Label(
                $"NIC{i}: '{_nics[i].Name}' - {status}", status switch { OperationalStatus.Up => Gui.Green, OperationalStatus.Down => Gui.Red, _ => null });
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
        if (Gui.Number("Buffer Size", ref _bufferSize)) _bufferSize = Math.Clamp(_bufferSize, 1, MaxBytes);
        if (Gui.Button("Ping", isEnabled: !_isWaiting)) SendPing();
        Gui.Paragraph(_status);
    }

    private async void SendPing()
    {
        _isWaiting = true;
        _status = "Waiting for a reply…";
        try
        {
            using var ping = new Ping();
            var reply = await ping.SendPingAsync(_address, Timeout, new byte[_bufferSize], new(_timeToLive, !_allowFragmented));
            _status = $"Status: {reply.Status}";
            if (reply.Status == IPStatus.Success)
                _status += $"\nAddress: {reply.Address}\nRoundTrip time: {reply.RoundtripTime}\nTime to live: {reply.Options?.Ttl}\nDon't fragment: {reply.Options?.DontFragment}\nBuffer size: {reply.Buffer.Length}";
        }
        catch (Exception failure)
        {
            _status = $"Error: {failure.GetBaseException().Message}";
        }
        _isWaiting = false;
    }
}
