using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Provides the player's id, which identifies their saves, sessions and records.</summary>
public interface IPlayerIdProvider : IService, IValueInitializationService<string>
{
    /// <summary>Returns the player's id. Declared again because both base interfaces have a method of this name, and callers mean this one.</summary>
    new Task<string> Initialize();
}
