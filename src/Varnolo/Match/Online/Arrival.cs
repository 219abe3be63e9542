using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Joins the match that the cloud has created for the player, and waits for the opponent to join too. If they don't, the
/// match is void. Connection failures are retried for a while, because the opponent is waiting as well.
/// </summary>
internal sealed class Arrival(ICloud cloud, string player, TimeProvider clock)
{
    /// <summary>How long the opponent has to join before the player asks the cloud to void the match.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), RetryTimeout = TimeSpan.FromSeconds(30);

    /// <summary>How long after pairing the cloud may take to start or void the match. If it hasn't by then, it never will.</summary>
    private static readonly TimeSpan DecisionTimeout = RetryTimeout + Timeout;

    private readonly DateTimeOffset _pairedAt = clock.GetUtcNow();

    private TimeSpan RetryTimeLeft => _pairedAt + RetryTimeout - clock.GetUtcNow();

    /// <param name="cancellation">
    /// Cancelled when the player no longer wants to play. This has no effect once both players have joined.
    /// </param>
    /// <returns>The match once both players have joined it, or null if it is void.</returns>
    /// <exception cref="FormatException">The match in the cloud is invalid.</exception>
    /// <exception cref="OperationCanceledException">The cloud has neither started nor voided the match in time.</exception>
    public async Task<CloudDocument?> JoinMatch(MatchConfig config, CancellationToken cancellation)
    {
        await clock.RetryWhileUnavailable(RetryTimeLeft, async () =>
        {
            // Don't join if the player cancelled while the connection was down.
            if (cancellation.IsCancellationRequested) return;
            await cloud.Documents.Write([DuelDocument.CreatePresenceWrite(config.MatchId!, isFirst: config.Player1Id == player)], CancellationToken.None);
        });
        var decided = new TaskCompletionSource<CloudDocument?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = cloud.Documents.Listen(DuelDocument.GetPath(config.MatchId!), match => CompleteIfDecided(decided, match));
        while (true)
        {
            // If the player no longer wants to play, this doesn't wait.
            await WaitForDecision(decided.Task, Timeout, cancellation);
            if (decided.Task.IsCompleted) return await decided.Task;

            var reason = cancellation.IsCancellationRequested ? VoidReason.Leaving : VoidReason.OpponentMissing;
            var isVoid = await clock.RetryWhileUnavailable(
                RetryTimeLeft, () => Matchmaker.TryVoidMatch(cloud.Functions, player, config.MatchId!, reason));
            if (isVoid) return null;
            if (clock.GetUtcNow() - _pairedAt > DecisionTimeout) throw new OperationCanceledException("The cloud has not confirmed the match");
            // It's too late to leave, because both players have joined, and the listener will be notified shortly. Wait for that here, because the wait above
            // ends at once when the player wants to leave.
            if (reason == VoidReason.Leaving) await WaitForDecision(decided.Task, RetryPause, CancellationToken.None);
        }
    }

    private Task WaitForDecision(Task decided, TimeSpan timeout, CancellationToken cancellation) =>
        Task.WhenAny(decided, Task.Delay(timeout, clock, cancellation));

    private static void CompleteIfDecided(TaskCompletionSource<CloudDocument?> decided, CloudDocument match)
    {
        try
        {
            var result = DuelDocument.ReadResult(match);
            // The match may have been voided while the connection was down.
            if (result is { IsVoid: true }) decided.TrySetResult(null);
            // If the opponent joined and left immediately, they have lost, and the match still opens to show that to the player.
            else if (result != null || DuelDocument.FindAbsent(match).Length == 0) decided.TrySetResult(match);
        }
        catch (FormatException exception)
        {
            decided.TrySetException(exception);
        }
    }
}
