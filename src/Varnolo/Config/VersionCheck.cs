using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;

namespace Varnolo.Config;

/// <summary>Checks whether this build is still allowed to run.</summary>
public sealed partial class VersionCheckerService(Version? version = null) : ValueInitializationService<bool>
{
    private readonly Version _version = version ?? typeof(VersionCheckerService).Assembly.GetName().Version!;

    [Injected] private partial IFeaturesConfigProvider Features { get; }

    protected override async Task<bool> OnInitializationStep()
    {
        await Features.Initialize(force: false);
        var minimalVersion = Features.Data.MinimalVersion;
        if (string.IsNullOrWhiteSpace(minimalVersion))
        {
            Log.Error("Features do not have minimalVersion defined");
            return true;
        }
        // A missing part counts as less than 0: "1.4" is older than "1.4.0".
        if (Version.TryParse(minimalVersion, out var parsed)) return _version >= parsed;
        Log.Error($"[VersionCheckerService] '{minimalVersion}' is not a valid version; ignoring it");
        return true;
    }
}

/// <summary>Opens the download page for players whose version is no longer allowed, but only once.</summary>
public sealed class ForceUpdaterService() : BaseService(autoInitialize: false)
{
    private bool _isOpened;

    /// <summary>The address of the download page, or null if players can't update this build themselves.</summary>
    public static Uri? StorePage => BuildSettings.ReadPage(Stage.Current.Resources, "DownloadPage");

    public async void OpenStore()
    {
        if (_isOpened || StorePage is not { } page) return;
        // Ignore further taps while the page is opening. If it can't be opened, players can try again.
        _isOpened = true;
        _isOpened = await Stage.Current.OpenLink(page);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
