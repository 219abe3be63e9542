using Stagix;

namespace Varnolo.Core.Services;

/// <summary>The stage's callbacks for plain services, which the stage does not call.</summary>
public interface IStagixHooksProvider : IService
{
    /// <summary>Every frame, with its scaled length in seconds.</summary>
    event Action<float>? OnUpdate;
    event Action<float>? OnFixedUpdate;

    /// <summary>Every frame after all updates.</summary>
    event Action<float>? OnLateUpdate;
    event Action<bool>? OnApplicationFocusChanged;
    event Action<bool>? OnApplicationPaused;
    event Action? OnApplicationQuitEvent;
}

/// <summary>Relays the stage's callbacks from one node that outlives all scenes. A handler that fails stops no other.</summary>
public sealed class StagixHooksService() : BaseService(autoInitialize: true), IStagixHooksProvider, IDisposable
{
    private Stagenode? _hooks;

    public event Action<float>? OnUpdate;
    public event Action<float>? OnFixedUpdate;
    public event Action<float>? OnLateUpdate;
    public event Action<bool>? OnApplicationFocusChanged;
    public event Action<bool>? OnApplicationPaused;
    public event Action? OnApplicationQuitEvent;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize()
    {
        _hooks = new("HooksProvider") { new StagixHooksProvider(this) };
        Stage.Current.Scenes.Persistent.Add(_hooks);
        return Task.CompletedTask;
    }

    public void Dispose() => _hooks?.Destroy();

    private sealed class StagixHooksProvider(StagixHooksService service) : Stagelet
    {
        protected override void Update() => service.OnUpdate.Tell(Stage.Clock.Delta, nameof(StagixHooksService));
        protected override void FixedUpdate() => service.OnFixedUpdate.Tell(Clock.FixedStep, nameof(StagixHooksService));
        protected override void LateUpdate() => service.OnLateUpdate.Tell(Stage.Clock.Delta, nameof(StagixHooksService));
        protected override void OnFocusChanged(bool focused) => service.OnApplicationFocusChanged.Tell(focused, nameof(StagixHooksService));
        protected override void OnPaused(bool paused) => service.OnApplicationPaused.Tell(paused, nameof(StagixHooksService));

        protected override void OnQuit() => service.OnApplicationQuitEvent.Tell(nameof(StagixHooksService));
    }
}
