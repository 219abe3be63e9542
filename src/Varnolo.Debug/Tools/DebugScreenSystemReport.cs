/*
 * Reports on the player, adverts, display, hardware and clocks, and offers buttons to send the
 * push token, renew the measurements and apply optimizations. Once the services are resolved,
 * OnResolved takes the first device snapshot and requests the token, which arrives later. DrawGUI
 * then builds all the text anew in each frame, mixing values from _device with ones that are read
 * live. The second screen is separate: it restarts or quits the game.
 */
using System.Globalization;
using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Ads;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Settings.Device;
using AdType = Varnolo.Economy.Ads.AdType;

namespace Varnolo.Debug.Tools;

/// <summary>An overview of the player, display, machine and time.</summary>
internal sealed partial class DebugScreenSystemReport : DebugScreen
{
    private const string Mailbox = "qa@varnolo.example";

    private readonly FpsCounter _fpsCounter = new();
    /// <summary>
    /// Measurements from a single moment. Values such as CPU usage and used RAM stand still until
    /// UpdateDeviceSnapshot replaces the whole snapshot.
    /// </summary>
    private DeviceSnapshot _device;
    /// <summary>
    /// This text stays in place until the token arrives, and also if it can't be retrieved.
    /// </summary>
    private string _token = "No Token Found";
    private bool _showsPlacements;

    /// <summary>
    /// The services can be used from OnResolved on, so work that needs them at the start belongs
    /// there.
    /// </summary>
    [Injected] private partial DeviceService DeviceService { get; }
    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial IFirebaseAuthInitializer FirebaseAuthInitializer { get; }
    [Injected] private partial TimeService TimeService { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial IAdNetwork AdNetwork { get; }
    [Injected] private partial IAdPlacementService AdPlacements { get; }

    public override string GetName() => "Info/System";

    public override void DrawGUI(int width, int height)
    {
        DrawAdverts();
        DrawPlayer();
        DrawDisplay();
        DrawMachine();
        Section("Firebase:", $"Token: {_token}");
        var deviceTime = GameClock.UtcNow;
        var networkTime = TimeService.GetOffsetUtcDateTime();
        Section(
            "TimeService:",
            $"Client Time: {deviceTime:G}",
            $"Network Adjusted Time: {networkTime:G}",
            $"Offset: {(networkTime - deviceTime).TotalSeconds}",
            $"Cheat Offset: {GameClock.Shift}");
        if (Gui.Button("Send Firebase Token")) SendFirebaseToken();
        if (Gui.Button("Update Device Snapshot")) UpdateDeviceSnapshot();
        // Returns unless the button was clicked in this frame, so anything that is to be drawn all
        // the time must come before this line.
        if (!Gui.Button("Apply Low-End Optimizations")) return;
        DeviceService.TryApplyOptimizations();
        // The snapshot would otherwise still show the state before the optimizations. It is
        // renewed whether or not they were applied.
        UpdateDeviceSnapshot();
    }

    public void UpdateDeviceSnapshot() => _device = DeviceService.CaptureDeviceSnapshot();

    public void SendFirebaseToken()
    {
        var subject = $"{_device.DeviceName} - FCM Token: {_token}";
        var body = $"Firebase Cloud Messaging Token for {_device.DeviceName}:\n\n{_token}";
        // Both texts must be escaped, because spaces, line breaks or an ampersand in them would
        // break the link or end a parameter early.
        Stage.OpenLink(new($"mailto:{Mailbox}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(body)}"));
        Log.Info($"Opening email client with FCM token for {_device.DeviceName}");
    }

    /// <summary>Hides most of a token. The visible part is enough to compare tokens, but not to use one.</summary>
    internal static string Mask(string token) => token.Length < 12 ? "…" : $"{token[..4]}…{token[^4..]}";

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        UpdateDeviceSnapshot();
        // Isn't awaited, so the report can already be drawn while the token is being fetched.
        GetFCMToken();
    }

    /// <summary>
    /// The counter is fed here and not in DrawGUI, which only reads its value.
    /// </summary>
    protected override void Update() => _fpsCounter.UpdateFrame();

    /// <summary>Uses the installation ID as the push token, because this platform has no push notifications.</summary>
    private async void GetFCMToken()
    {
        try
        {
            _token = await Cloud.Account.GetInstallationId();
            // Only the masked form is logged: "abcdef123456" would appear as "abcd…3456".
            Log.Info($"FCM Token: {Mask(_token)}");
        }
        catch (CloudException failure)
        {
            Log.Warning($"Unable to retrieve FCM token: {failure.Message}");
        }
    }

    private static void Section(string title, params ReadOnlySpan<string> lines)
    {
        Gui.Space(4);
        Gui.Bold(title);
        foreach (var line in lines) Gui.Paragraph($"    {line}");
    }

    /// <summary>Formats a minimum from the tables, where a negative number means "no limit".</summary>
    private static string DescribeMinimum(long minimum) => minimum < 0 ? "no limit" : $"at least {minimum}";

    /// <summary>
    /// The flag alone decides the wording and the colour; the amount is just put in front. For
    /// example, "4 / at least 2" and false give "CPU Cores: 4 / at least 2 Not Restricted" in
    /// green.
    /// </summary>
    private static void DrawRestriction(string name, bool isRestricted, string amount = "")
    {
        var status = isRestricted ? "Restricted" : "Not Restricted";
        var details = amount == "" ? status : $"{amount} {status}";
        Gui.Label($"    {name}: {details}", isRestricted ? Gui.Red : Gui.Green);
    }

    private void DrawAdverts()
    {
        Section("Ad Unit IDs:", [.. DeviceService.GetAdUnitIDsForAllTypes().Select(static unit => $"{unit.Key}: {unit.Value}")]);
        Gui.Bold("Show the Mediation Debugger");
        if (Gui.Button("Show Debugger")) _showsPlacements = !_showsPlacements;
        if (_showsPlacements) DrawPlacements();
    }

    /// <summary>Shows which adverts are loaded, and how long each placement still has to wait.</summary>
    private void DrawPlacements()
    {
        Section("Loaded:", DescribeLoaded(AdType.Interstitial), DescribeLoaded(AdType.Rewarded));
        // Reads the placements by reflection, so a new constant appears here without further
        // changes. Each public field of PlacementIDs must be a string constant:
        // GetRawConstantValue throws for a field that isn't constant, and the cast fails for other
        // types.
        var placements = typeof(AdManager.PlacementIDs).GetFields().Select(static place => (string)place.GetRawConstantValue()!);
        Section("Pauses:", [.. placements.Select(DescribePause)]);

        string DescribeLoaded(AdType type) => $"{type}: {(AdNetwork.IsReady(type) ? "ready" : "none")}";

        string DescribePause(string placement)
        {
            var pause = AdPlacements.GetPause(new(placement, AdType.Rewarded), (float)Stage.Clock.Time);
            // Rounded to whole seconds, so a placement with 0.4 seconds left already shows 0 s.
            return $"{placement}: {pause.TotalSeconds:F0} s";
        }
    }

    /// <summary>
    /// The IDs are read in each frame, so signing in shows up without a new snapshot. An ID that is
    /// null is shown as "Not Signed In".
    /// </summary>
    private void DrawPlayer() => Section(
        "Player:",
        $"PlayerID: {CharacterManager.Player.PlayerId}",
        $"UserID: {FirebaseAuthInitializer.FirebaseUserId ?? "Not Signed In"}",
        $"Session: {FirebaseInitializer.SessionId ?? "Not Signed In"}");

    private void DrawDisplay()
    {
        // The sizes come from the snapshot, whereas the full-screen state, the up-time and the
        // frame rate are live.
        var size = _device.ScreenResolution;
        var original = _device.OriginalScreenResolution;
        Section(
            "Display:",
            $"App: {ScreenShape.Describe(size.Width, size.Height, Stage.Window.FillsScreen)}",
            $"Device: {original.Width}x{original.Height} @ {_device.RefreshRate}Hz",
            $"DPI: {_device.Dpi:F2} ({_device.GetScreenSizeCategory()})");
        Section(
            "System:",
            $"App up-time: {TimeSpan.FromSeconds((int)Stage.Clock.RealTime)}",
            string.Create(CultureInfo.InvariantCulture, $"FPS: {_fpsCounter.Value:F2}Hz"));
    }

    private void DrawMachine()
    {
        Section("Machine", $"Name: {_device.DeviceName}", "Type: Desktop", $"Model: {_device.DeviceModel}", $"OS: {_device.OperatingSystem}");
        DrawRestriction("Model", _device.IsModelRestricted);
        Section("CPU", $"Info: {_device.CpuInfo}", $"Cores: {_device.CpuCores}", $"Frequency: {_device.CpuFrequency} MHz", $"Usage: {_device.CpuUsage:F2}%");
        DrawRestriction("CPU", _device.IsCpuRestricted);
        // Whether the minimum is met was decided in the snapshot. The numbers are only printed
        // beside the verdict and aren't compared here.
        DrawRestriction("CPU Cores", _device.IsCpuCoreBelowMinimum, $"{_device.CpuCores} / {DescribeMinimum(_device.MinimumCpuCoresRequired)}");
        Section("RAM", $"Total: {_device.RamCapacity} MB", $"Used: {_device.CurrentRamUsage} MB");
        DrawRestriction("RAM", _device.IsRamBelowMinimum, $"{_device.RamCapacity} MB / {DescribeMinimum(_device.MinimumRamRequired)}");
        // These limits are read live, unlike the hardware values around them. A frame rate of null
        // means that the screen sets the pace, and int.MaxValue particles means no limit. A scale
        // of 0.75 is shown as 75 %.
        var quality = Stage.Quality;
        Section(
            "Graphics",
            $"Frames: {(quality.FrameRate is { } rate ? $"at most {rate} per second" : "the screen's refresh rate")}",
            string.Create(CultureInfo.InvariantCulture, $"Pixels: {quality.Scale:P0}"),
            $"Particles: {(quality.MaxParticles == int.MaxValue ? "all" : $"at most {quality.MaxParticles} of each kind")}");
        // Only the required memory is printed, so the word "memory" stands where the other rows
        // have the measured amount.
        DrawRestriction("GPU", _device.IsGpuMemoryBelowMinimum, $"memory / {DescribeMinimum(_device.MinimumGpuMemoryRequired)}");
        Section("NET", $"INet Access: {NetworkInterface.GetIsNetworkAvailable()}");
        Section(
            "Other",
            $"Restriction Level: {_device.RestrictionLevel}",
            $"DataPath: '{AppContext.BaseDirectory}'",
            $"UserDataPath: '{Stage.DataFolder}'",
            $"Platform: {RuntimeInformation.RuntimeIdentifier}",
            $"Language: {CultureInfo.CurrentUICulture.EnglishName}",
            $"Anti-Aliasing: {_device.AntiAliasing}",
            $"Texture Mipmap Limit: {_device.TextureMipmapLimit}",
            $"VSync: {_device.VSyncCount}");
        // Skipped if there is nothing to add, so that no title stands without text.
        if (!string.IsNullOrEmpty(_device.AdditionalInfo)) Section("Additional Info", _device.AdditionalInfo);
    }
}

/// <summary>Quits or restarts the game. The machine itself isn't affected.</summary>
internal sealed class DebugScreenPower : DebugScreen
{
    /// <summary>
    /// The answer to the last click on a machine button. It stays visible until the other one
    /// replaces it.
    /// </summary>
    private string _status = "";

    public override string GetName() => "Tool/Power";

    public override void DrawGUI(int width, int height)
    {
        Gui.Bold("App");
        Gui.Paragraph($"Process Path: {Environment.ProcessPath}");
        if (Gui.Button("Restart App")) ProgramRestart.Run();
        Gui.Beside();
        if (Gui.Button("Quit App")) Stage.Quit();
        Gui.Bold("Machine");
        // The machine buttons only set this message, in contrast to the app buttons above, which
        // act immediately.
        if (Gui.Button("Restart PC")) _status = "Restart PC: not supported";
        Gui.Beside();
        if (Gui.Button("Shutdown PC")) _status = "Shutdown PC: not supported";
        Gui.Label(_status);
    }
}
