using Varnolo.Core.Timing;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Keeps trying to leave the queue after a search that the cloud didn't complete. Until the cloud knows that the player
/// has stopped searching, it may pair them with an opponent, who would then wait in vain.
/// </summary>
internal sealed class QueueExit(ICloud cloud, TimeProvider clock)
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1);

    private CancellationTokenSource _cancellation = new();
    private Task _lastExit = Task.CompletedTask;

    public void Begin(string playerId)
    {
        _cancellation = new();
        _lastExit = Leave(playerId, _cancellation.Token);
        _lastExit.LogFailure("[PvPManager] Could not remove the player from the queue");
    }

    /// <summary>Stops trying, because the player is about to enter the queue again or closes the game.</summary>
    /// <returns>Completes when a request in progress has ended.</returns>
    public Task Stop()
    {
        _cancellation.Cancel();
        return _lastExit;
    }

    private async Task Leave(string playerId, CancellationToken cancellation)
    {
        while (true)
        {
            await Task.Delay(RetryPause, clock, cancellation)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
            if (cancellation.IsCancellationRequested) return;
            try
            {
                if (await Matchmaker.LeaveQueue(cloud.Documents, playerId) is { } match)
                    await Matchmaker.TryVoidMatch(cloud.Functions, playerId, match, VoidReason.LeavingUnseen);
                return;
            }
            catch (CloudException exception) when (exception.Code is CloudError.Unavailable or CloudError.Aborted) { }
        }
    }
}
