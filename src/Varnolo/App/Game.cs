using Stagix;
using Varnolo.App.Startup;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Settings.Device;
using Varnolo.Sound;

namespace Varnolo.App;

/// <summary>
/// The root of the game. It holds the sky behind every screen, the sound, and the services that live as long as the
/// program. The loading screen appears before these services are created.
/// </summary>
public sealed class Game : Stagelet
{
    private readonly TaskCompletionSource _started = new();
    private Bootstrapper? _bootstrapper;
    private bool _isRestarting;

    /// <summary>Whether to continue through the loading scene to the menus. Otherwise only the services are started.</summary>
    public bool HasMenus { get; init; }

    /// <summary>For a game without menus: completes when the services have started and the tables are loaded.</summary>
    public Task Started => _started.Task;

    public static Stagenode Build() => new Stagenode("Game") { new Game { HasMenus = true } }.Fill();

    /// <summary>Stops everything, including the services, and starts again.</summary>
    /// <param name="whileStopped">Runs after the old services have released the player's data and before the new ones use it.</param>
    public async void Restart(Action? whileStopped = null)
    {
        if (_isRestarting) return;
        _isRestarting = true;
        Log.Info("[Game] Restarting");
        await Task.WhenAll(Stage.Scenes.All.Where(static scene => scene.BuildIndex >= 0).Select(Stage.Scenes.Unload));
        _bootstrapper!.Dispose();
        _bootstrapper = null;
        // The last save must be finished before anything new starts.
        await Stage.WhenFinished();
        whileStopped?.Invoke();
        _isRestarting = false;
        await Begin();
    }

    protected override void Awake()
    {
        Node.Add(new Stagenode("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) });
        Node.Add(NoiseManager.Build());
        Node.Add(new Stagenode("Links") { new LinkNotice() });
        GameScenes.Register(Stage.Scenes);
        if (GameOptions.Current.Tools is { } tools) Stage.Scenes.Persistent.Add(tools.BuildOverlay());
    }

    protected override async void Start() => await Begin();

    protected override void OnDestroy() => _bootstrapper?.Dispose();

    private async Task Begin()
    {
        var loadingScreen = new Stagenode("First picture") { new LoadingScreen() }.Fill();
        if (HasMenus) Node.Add(loadingScreen);
        Stage.IsLoading = HasMenus;
        // Show the loading screen for a frame before continuing.
        await Task.Yield();
        if (IsDestroyed) return;
        Stage.Sound.Prepare(Clips.Effects.Select(static clip => clip.Sound));
        // The services need these right away. Load them in the background so that the loading screen keeps animating.
        await Task.WhenAll(Task.Run(SerializerWarmUp.LearnSettings), Task.Run(static () => Cast.All), Task.Run(static () => Machine.Current));
        if (IsDestroyed) return;

        _bootstrapper = new();
        // Creating the services takes as long as the rest of the startup, so let a frame be drawn first.
        await Task.Yield();
        if (IsDestroyed) return;
        var services = _bootstrapper.BoostrapLoading();
        services.LogFailure("[Game] Could not start all services");
        _ = Task.Run(SerializerWarmUp.Learn);
        if (HasMenus) OpenLoadingScene(loadingScreen);
        else await FinishWithoutMenus(services);
    }

    private async Task FinishWithoutMenus(Task services)
    {
        await services.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        var registry = ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry;
        await registry.GetService<ConfigsInitializer>()!.Initialize();
        _started.TrySetResult();
    }

    /// <summary>Opens the scene that loads the menus.</summary>
    private void OpenLoadingScene(Stagenode loadingScreen)
    {
        Stage.Scenes.Loaded += RemoveLoadingScreen;
        Stage.Scenes.Load(LoadingScene.BuildIndex);

        // The loading scene has its own loading screen. The two must not overlap, not even for one frame.
        void RemoveLoadingScreen(Scene scene)
        {
            Stage.Scenes.Loaded -= RemoveLoadingScreen;
            loadingScreen.Destroy();
        }
    }
}
