using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Provides the player's id, which identifies their saves, sessions and records.</summary>
public interface IPlayerIdProvider : IService, IValueInitializationService<string>
{
    /// <inheritdoc cref="IValueInitializationService{TValue}.Initialize"/>
    new Task<string> Initialize();
}
