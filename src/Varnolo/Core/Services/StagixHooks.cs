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

    private static void Raise<T>(Action<T>? handlers, T argument)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler(argument);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[StagixHooksService] {handler.Method.DeclaringType?.Name}.{handler.Method.Name} failed");
            }
        }
    }

    private sealed class StagixHooksProvider(StagixHooksService service) : Stagelet
    {
        protected override void Update() => Raise(service.OnUpdate, Stage.Clock.Delta);
        protected override void FixedUpdate() => Raise(service.OnFixedUpdate, Clock.FixedStep);
        protected override void LateUpdate() => Raise(service.OnLateUpdate, Stage.Clock.Delta);
        protected override void OnFocusChanged(bool focused) => Raise(service.OnApplicationFocusChanged, focused);
        protected override void OnPaused(bool paused) => Raise(service.OnApplicationPaused, paused);

        protected override void OnQuit()
        {
            foreach (var handler in Delegate.EnumerateInvocationList(service.OnApplicationQuitEvent)) Raise<object?>(_ => handler(), null);
        }
    }
}
