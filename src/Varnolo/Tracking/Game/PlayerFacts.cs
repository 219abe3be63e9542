using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Tracking.Game;

/// <summary>Looks up what reports tell of the player where the game keeps it.</summary>
public sealed class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    private IPlayerIdProvider _playerIdProvider = null!;

    public string? PlayerId { get; private set; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _playerIdProvider);

    protected override async Task OnInitialize() => PlayerId = await _playerIdProvider.Initialize();
}
