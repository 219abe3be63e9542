namespace Varnolo.Core.Services;

/// <summary>The stage's callbacks as events, for plain services that the stage doesn't call itself.</summary>
public interface IStagixHooksProvider : IService
{
    /// <summary>Raised every frame with the elapsed time in seconds, multiplied by the time scale.</summary>
    event Action<float>? OnUpdate;
    event Action<float>? OnFixedUpdate;

    /// <summary>Raised every frame after all updates.</summary>
    event Action<float>? OnLateUpdate;
    event Action<bool>? OnApplicationFocusChanged;
    event Action<bool>? OnApplicationPaused;
    event Action? OnApplicationQuitEvent;
}
