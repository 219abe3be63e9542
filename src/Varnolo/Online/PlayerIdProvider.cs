using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <inheritdoc cref="IPlayerIdProvider"/>
internal sealed partial class PlayerIdProvider(TimeProvider? clock = null) : ValueInitializationService<string>, IPlayerIdProvider
{
    /// <summary>How long a new player's game waits for an id from the cloud before it generates one.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(2);

    [Injected] private partial AuthenticationSignInService AuthenticationSignInService { get; }
    [Injected] private partial PlayerIdentity Identity { get; }

    protected override async Task<string> OnInitializationStep()
    {
        if (await Identity.NeedsCloud())
            await AuthenticationSignInService.Initialize()
                .WaitAsync(Timeout, clock ?? GameClock.Instance)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        // If the sign-in has already determined the id, this returns the same one.
        return await Identity.DetermineId(cloudId: null);
    }
}
