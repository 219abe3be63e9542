/*
 * Lets plain services follow the stage's callbacks by subscribing to events. Initialization adds a
 * persistent node whose private component the stage calls, and that component raises the matching
 * event on the service. Until then, subscribing is possible but nothing is raised.
 */
using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// Forwards frame events to services that aren't components, from one node that survives scene changes. A handler that
/// throws doesn't stop the others.
/// </summary>
internal sealed class StagixHooksService() : BaseService(autoInitialize: true), IStagixHooksProvider
{
    /// <summary>
    /// Null until OnInitialize has run, so Dispose has no node to destroy before that.
    /// </summary>
    private Stagenode? _hooks;

    public event Action<float>? OnUpdate;
    public event Action<float>? OnFixedUpdate;
    public event Action<float>? OnLateUpdate;
    public event Action<bool>? OnApplicationFocusChanged;
    public event Action<bool>? OnApplicationPaused;
    public event Action? OnApplicationQuitEvent;

    protected override Task OnInitialize()
    {
        _hooks = new("HooksProvider") { new StagixHooksProvider(this) };
        Stage.Current.Scenes.Persistent.Add(_hooks);
        return Task.CompletedTask;
    }

    public override void Dispose()
    {
        _hooks?.Destroy();
        base.Dispose();
    }

    /// <summary>
    /// Nested in the service because an event can only be raised from inside the type that declares
    /// it; other classes can only subscribe and unsubscribe.
    /// </summary>
    private sealed class StagixHooksProvider(StagixHooksService service) : Stagelet
    {
        protected override void Update() => service.OnUpdate.Raise(Stage.Clock.Delta, nameof(StagixHooksService));
        /// <summary>
        /// Handlers get the fixed step here, not the frame's length as in Update and LateUpdate.
        /// </summary>
        protected override void FixedUpdate() => service.OnFixedUpdate.Raise(Clock.FixedStep, nameof(StagixHooksService));
        protected override void LateUpdate() => service.OnLateUpdate.Raise(Stage.Clock.Delta, nameof(StagixHooksService));
        protected override void OnFocusChanged(bool focused) => service.OnApplicationFocusChanged.Raise(focused, nameof(StagixHooksService));
        protected override void OnPaused(bool paused) => service.OnApplicationPaused.Raise(paused, nameof(StagixHooksService));

        protected override void OnQuit() => service.OnApplicationQuitEvent.Raise(nameof(StagixHooksService));
    }
}
