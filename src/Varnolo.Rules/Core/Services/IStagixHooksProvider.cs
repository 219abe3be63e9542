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
