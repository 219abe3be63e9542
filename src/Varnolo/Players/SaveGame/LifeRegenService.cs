/*
 * Runs an unawaited loop from initialization until disposal, and leaves the locking, the
 * calculation and the saving to Lives.CheckRegeneration.
 */
using Varnolo.Core.Services;

namespace Varnolo.Players.SaveGame;

/// <summary>Checks every second whether a life has regenerated. Only runs while the main scene is loaded.</summary>
internal sealed partial class LifeRegenService(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    private static readonly TimeSpan Period = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _cancellation = new();

    [Injected] private partial Lives Lives { get; }

    public override void Dispose()
    {
        _cancellation.Cancel();
        base.Dispose();
    }

    protected override Task OnInitialize()
    {
        RunLifeRegenChecks();
        return Task.CompletedTask;
    }

    private async void RunLifeRegenChecks()
    {
        while (!_cancellation.IsCancellationRequested)
        {
            // Nothing awaits this async void method, so an exception that escaped it couldn't be
            // caught by OnInitialize and would end the checks.
            try
            {
                Lives.CheckRegeneration();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[LifeRegenService] Could not update the lives; retrying in a second");
            }
            // Cancelling ends the wait early without throwing, and the loop condition then stops
            // the loop. ContinueOnCapturedContext keeps later checks on the context that started
            // the loop.
            await Task.Delay(Period, clock ?? GameClock.Instance, _cancellation.Token)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        }
    }
}
