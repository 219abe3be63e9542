using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Creates a new random ID for each instance, for tests and for services that run offline.</summary>
internal sealed class RandomPlayerIdProvider : ValueInitializationService<string>, IPlayerIdProvider
{
    private readonly string _playerId = $"{Guid.NewGuid()}";

    protected override Task<string> OnInitializationStep() => Task.FromResult(_playerId);
}
