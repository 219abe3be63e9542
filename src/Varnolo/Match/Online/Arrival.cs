using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Takes two paired players from the queue to the board. Both must confirm that they have joined,
/// or the match is void. The opponent is waiting, so connection failures are retried for a while.
/// </summary>
internal sealed class Arrival(ICloud cloud, string player, TimeProvider clock)
{
    /// <summary>How long the opponent has to join before the player asks the cloud to void the match.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), LongestAbsence = TimeSpan.FromSeconds(30);

    /// <summary>A cloud that has neither started nor voided the match after this time never will, so the player is free again.</summary>
    private static readonly TimeSpan DecisionTimeout = LongestAbsence + Timeout;

    private readonly DateTimeOffset _pairedAt = clock.GetUtcNow();

    /// <param name="cancellation">
    /// Cancelled when the player no longer wants to play. This has no effect once both players have joined.
    /// </param>
    /// <returns>The match once both players have joined it, or null if it is void.</returns>
    /// <exception cref="FormatException">The match in the cloud is invalid.</exception>
    /// <exception cref="OperationCanceledException">The cloud doesn't decide whether there is a match.</exception>
    public async Task<CloudDocument?> Meet(MatchConfig config, CancellationToken cancellation)
    {
        // A player who cancelled while the connection was down doesn't join any more.
        await Insist(async () => cancellation.IsCancellationRequested || await Announce(config));
        var decided = new TaskCompletionSource<CloudDocument?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = cloud.Documents.Listen(DuelDocument.Of(config.MatchId!), match =>
        {
            try
            {
                var result = DuelDocument.ReadResult(match);
                // The match may have been voided while the connection was down. An opponent
                // who joined and left at once has lost; the player learns that at the board.
                if (result is { IsVoid: true }) decided.TrySetResult(null);
                else if (result != null || DuelDocument.FindAbsent(match).Length == 0) decided.TrySetResult(match);
            }
            catch (FormatException exception)
            {
                decided.TrySetException(exception);
            }
        });
        while (true)
        {
            if (!cancellation.IsCancellationRequested) await Task.WhenAny(decided.Task, Task.Delay(Timeout, clock, cancellation));
            if (decided.Task.IsCompleted) return await decided.Task;
            var isLeaving = cancellation.IsCancellationRequested;
            if (await Insist(() => Matchmaker.TryVoidMatch(cloud.Functions, player, config.MatchId!, isLeaving))) return null;
            if (clock.GetUtcNow() - _pairedAt > DecisionTimeout) throw new OperationCanceledException("The cloud has not confirmed the match");
            // The match stands, so the listener will be notified shortly.
            if (isLeaving) await Task.WhenAny(decided.Task, Task.Delay(RetryPause, clock, CancellationToken.None));
        }
    }

    private async Task<bool> Announce(MatchConfig config)
    {
        await cloud.Documents.Write([DuelDocument.Announce(config.MatchId!, isFirst: config.Player1Id == player)], CancellationToken.None);
        return true;
    }

    private Task<T> Insist<T>(Func<Task<T>> ask) => clock.RetryWhileUnavailable(_pairedAt + LongestAbsence - clock.GetUtcNow(), ask);
}
