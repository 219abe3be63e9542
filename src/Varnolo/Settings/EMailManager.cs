using System.Runtime.InteropServices;
using System.Text;
using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Settings.Device;
using Varnolo.Tracking;

namespace Varnolo.Settings;

/// <summary>Opens emails to support, pre-filled with information about the player and the machine.</summary>
public sealed partial class EMailManager() : BaseService(autoInitialize: false)
{
    private const string SupportSubject = "Varnolo Support", NotSignedIn = "Not Signed In";

    [Injected] private partial DeviceService DeviceService { get; }
    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial IFirebaseAuthInitializer FirebaseAuthInitializer { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IUserConsent Consent { get; }

    /// <summary>The support address. Null if the build has none.</summary>
    public static string? SupportEmail => BuildSettings.Read(Stage.Current.Resources, "SupportAddress");

    /// <summary>Returns a separator, followed by one line for each fact.</summary>
    public static string BuildEmailBody(IEnumerable<KeyValuePair<string, string>> entries)
    {
        var body = new StringBuilder().AppendLine("\n\n------------");
        foreach (var (name, value) in entries) body.AppendLine($"{name}: {value}");
        return body.ToString();
    }

    /// <summary>Returns the information about the player and the machine that support needs, in display order.</summary>
    public IReadOnlyList<KeyValuePair<string, string>> DescribeGame(string playerId)
    {
        var device = DeviceService.CaptureDeviceSnapshot();
        return
        [
            new("Version", BuildInfo.GetVersion(Stage.Current.Resources)),
            new("PlayerID", playerId),
            new("UserID", FirebaseAuthInitializer.FirebaseUserId ?? NotSignedIn),
            new("SessionID", FirebaseInitializer.SessionId ?? NotSignedIn),
            new("Device", device.DeviceModel),
            new("CPU", device.CpuInfo),
            new("Optimization Level", $"{device.RestrictionLevel}"),
            new("OS", RuntimeInformation.OSDescription),
            new("Resolution", $"({device.OriginalScreenResolution.Width}, {device.OriginalScreenResolution.Height})"),
        ];
    }

    /// <summary>Opens an email to support with information about the player and the machine.</summary>
    public void ContactSupport(string playerId) => SendSupportEmail(BuildEmailBody(DescribeGame(playerId)));

    public void SendSupportEmail(string body)
    {
        if (SupportEmail is not { } address) return;
        Stage.Current.OpenLink(BuildLink(address, body));
        // Let the crash reports show that the player has contacted support. This needs their consent, because the text contains their id.
        if (Consent.IsGiven) CrashReporter.LogException(new($"Support Email\n{Uri.EscapeDataString(body)}"));
    }

    internal static Uri BuildLink(string address, string body) =>
        new($"mailto:{address}?subject={Uri.EscapeDataString(SupportSubject)}&body={Uri.EscapeDataString(body)}");

    protected override Task OnInitialize() => Task.CompletedTask;
}
