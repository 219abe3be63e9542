using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.App.Startup;

/// <summary>Runs the startup and shows its progress. If the game can't start, opens a screen that explains why.</summary>
internal sealed partial class Loader : StageletServiceReceiver
{
    /// <summary>The fraction of the remaining distance that the progress bar covers in each frame.</summary>
    private const float Ease = .1f;

    [Injected] private partial LoaderService LoaderService { get; }
    [Injected] private partial IConnectionService ConnectionService { get; }

    private Task? _startup;

    public required LoadingScreen Picture { get; init; }
    public required PopupBook ForceUpdateScreen { get; init; }
    public required PopupBook NoConnectionScreen { get; init; }
    public required PopupBook ErrorScreen { get; init; }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => LoaderService.SetUiReferences(ForceUpdateScreen);

    protected override void Start()
    {
        if (ConnectionService.IsConnected) _startup = LoaderService.Initialize();
    }

    protected override void Update()
    {
        Picture.Progress += (LoaderService.LoadingProgress - Picture.Progress) * Ease;
        // Hide the loading screen if the startup never began or has ended.
        if (_startup == null || _startup.IsCompleted)
        {
            Picture.Enabled = false;
            Stage.IsLoading = false;
        }
        if (!ConnectionService.IsConnected) Open(NoConnectionScreen);
        else if (_startup is { IsFaulted: true }) Open(ErrorScreen);
    }

    protected override void OnDestroy() => Stage.IsLoading = false;

    private static void Open(PopupBook screen)
    {
        if (!screen.IsShowingPopup() && !screen.InTransition) screen.Popup();
    }
}
