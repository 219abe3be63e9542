using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <inheritdoc cref="IPlayerIdProvider"/>
internal sealed partial class PlayerIdProvider(TimeProvider? clock = null) : ValueInitializationService<string>, IPlayerIdProvider
{
    /// <summary>How long a new player waits for an id from the cloud before they get one that is generated on this machine.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(2);

    [Injected] private partial AuthenticationSignInService AuthenticationSignInService { get; }
    [Injected] private partial PlayerIdentity Identity { get; }

    protected override async Task<string> OnInitializationStep()
    {
        if (await Identity.NeedsCloud())
            await AuthenticationSignInService.Initialize()
                .WaitAsync(Timeout, clock ?? GameClock.Instance)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        return await Identity.DetermineId(null);
    }
}
