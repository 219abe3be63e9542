using System.Runtime.InteropServices;
using System.Text;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Settings.Device;
using Varnolo.Tracking;

namespace Varnolo.Settings;

/// <summary>Begins a mail to the support, with the facts that it will ask for.</summary>
public sealed class EMailManager() : BaseService(autoInitialize: false)
{
    private const string SupportEmail = "support@varnolo.example", SupportSubject = "Varnolo Support", NotSignedIn = "Not Signed In";

    private DeviceService _deviceService = null!;
    private IFirebaseInitializer _firebaseInitializer = null!;
    private IFirebaseAuthInitializer _firebaseAuthInitializer = null!;
    private ICrashReporter _crashReporter = null!;
    private IUserConsent _consent = null!;

    /// <summary>A separator, below which the facts stand line by line.</summary>
    public static string BuildEmailBody(IEnumerable<KeyValuePair<string, string>> entries)
    {
        var body = new StringBuilder().AppendLine("\n\n------------");
        foreach (var (name, value) in entries) body.AppendLine($"{name}: {value}");
        return body.ToString();
    }

    /// <summary>The facts about this player and machine, in the order in which the support reads them.</summary>
    public IReadOnlyList<KeyValuePair<string, string>> DescribeGame(string playerId)
    {
        var device = _deviceService.CaptureDeviceSnapshot();
        return
        [
            new("Version", BuildInfo.GetVersion(Stage.Current.Resources)),
            new("PlayerID", playerId),
            new("UserID", _firebaseAuthInitializer.FirebaseUserId ?? NotSignedIn),
            new("SessionID", _firebaseInitializer.SessionId ?? NotSignedIn),
            new("Device", device.DeviceModel),
            new("CPU", device.CpuInfo),
            new("Optimization Level", $"{device.RestrictionLevel}"),
            new("OS", RuntimeInformation.OSDescription),
            new("Resolution", $"({device.OriginalScreenResolution.Width}, {device.OriginalScreenResolution.Height})"),
        ];
    }

    public void SendSupportEmail(string body)
    {
        Stage.Current.OpenLink(BuildLink(body));
        // It names the player.
        if (_consent.IsGiven) _crashReporter.LogException(new($"Support Email\n{Uri.EscapeDataString(body)}"));
    }

    internal static Uri BuildLink(string body) => new($"mailto:{SupportEmail}?subject={Uri.EscapeDataString(SupportSubject)}&body={Uri.EscapeDataString(body)}");

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _deviceService);
        dependencyResolver.Inject(out _firebaseInitializer);
        dependencyResolver.Inject(out _firebaseAuthInitializer);
        dependencyResolver.Inject(out _crashReporter);
        dependencyResolver.Inject(out _consent);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
