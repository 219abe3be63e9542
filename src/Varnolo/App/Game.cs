using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Sound;

namespace Varnolo.App;

/// <summary>The front door: the sky behind every screen, the sound, and the services that live as long as the program.</summary>
public sealed class Game : Stagelet
{
    private readonly Bootstrapper _bootstrapper = new();
    private readonly TaskCompletionSource _started = new();

    /// <summary>Done when the services stand and the tables are loaded.</summary>
    public Task Started => _started.Task;

    protected override void Awake()
    {
        Node.Add(new Stagenode("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) });
        Node.Add(NoiseManager.Build());
    }

    protected override async void Start()
    {
        // The player sees the sky while the services are being built.
        await Task.Yield();
        await _bootstrapper.Start();
        await ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry.GetService<ConfigsInitializer>()!.Initialize();
        _started.SetResult();
    }

    protected override void OnDestroy() => _bootstrapper.Dispose();
}
