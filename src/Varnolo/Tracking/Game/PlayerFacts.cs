using Varnolo.Core.Services;

namespace Varnolo.Tracking.Game;

/// <summary>Looks up what reports tell of the player where the game keeps it.</summary>
public sealed class PlayerFacts() : BaseService(autoInitialize: false), IPlayerFacts
{
    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
