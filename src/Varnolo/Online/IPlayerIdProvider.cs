using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Yields the player's id: whose saves, sessions and records are read and written.</summary>
public interface IPlayerIdProvider : IService, IValueInitializationService<string>
{
    /// <inheritdoc cref="IValueInitializationService{TValue}.Initialize"/>
    new Task<string> Initialize();
}
