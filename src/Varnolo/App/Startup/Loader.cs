using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.App.Startup;

/// <summary>Runs the start, shows how far it is, and which screen is needed when it ends without a game.</summary>
public sealed class Loader : StageletServiceReceiver
{
    /// <summary>The bar covers this share of the way that is left in each frame.</summary>
    private const float Ease = .1f;

    private LoaderService _loaderService = null!;
    private IConnectionService _connectionService = null!;
    private Task? _start;

    public required LoadingScreen Picture { get; init; }
    public required PopupBook ForceUpdateScreen { get; init; }
    public required PopupBook NoConnectionScreen { get; init; }
    public required PopupBook ErrorScreen { get; init; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _loaderService);
        dependencyResolver.Inject(out _connectionService);
        _loaderService.SetUiReferences(ForceUpdateScreen);
    }

    protected override void Start()
    {
        if (_connectionService.IsConnected) _start = _loaderService.Initialize();
    }

    protected override void Update()
    {
        Picture.Progress += (_loaderService.LoadingProgress - Picture.Progress) * Ease;
        // Nobody waits any more.
        if (_start is not { IsCompleted: false }) Stage.Hurries = Picture.Enabled = false;
        if (!_connectionService.IsConnected) Open(NoConnectionScreen);
        else if (_start is { IsFaulted: true }) Open(ErrorScreen);
    }

    protected override void OnDestroy() => Stage.Hurries = false;

    private static void Open(PopupBook screen)
    {
        if (!screen.IsShowingPopup() && !screen.InTransition) screen.Popup();
    }
}
