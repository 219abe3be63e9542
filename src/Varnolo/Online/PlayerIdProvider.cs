using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <inheritdoc cref="IPlayerIdProvider"/>
public sealed class PlayerIdProvider(TimeProvider? clock = null) : ValueInitializationService<string>, IPlayerIdProvider
{
    /// <summary>How long a new player waits for an id from the cloud before he gets one of this machine.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private AuthenticationSignInService _authenticationSignInService = null!;
    private PlayerIdentity _identity = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _authenticationSignInService);
        dependencyResolver.Inject(out _identity);
    }

    protected override async Task<string> OnInitializationStep()
    {
        // Who has saves is known already.
        if (await _identity.FindInSaves() == null)
            await _authenticationSignInService.Initialize().WaitAsync(Patience, clock ?? TimeProvider.System).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        return await _identity.Settle(null);
    }
}

/// <summary>A new random id for each instance: for tests, and for services that run without anything online.</summary>
public sealed class RandomPlayerIdProvider : ValueInitializationService<string>, IPlayerIdProvider
{
    private readonly string _playerId = $"{Guid.NewGuid()}";

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task<string> OnInitializationStep() => Task.FromResult(_playerId);
}
