using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// The way from the queue to the board: both players say that they have come, or the match is void. Somebody waits for
/// whoever was paired, so a line that breaks now is tried again for a while.
/// </summary>
internal sealed class Arrival(ICloud cloud, string player, TimeProvider clock)
{
    /// <summary>After so long somebody who was found counts as not come.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(1), LongestAbsence = TimeSpan.FromSeconds(30);

    /// <summary>A cloud that has neither begun the match nor given it up by then never will, and the player wants to go on.</summary>
    private static readonly TimeSpan LongestDoubt = LongestAbsence + Patience;

    private readonly DateTimeOffset _pairedAt = clock.GetUtcNow();

    /// <param name="cancellation">The player does not want to play any more. Once both have come, that is too late.</param>
    /// <returns>The match to which both have come; null when it is void.</returns>
    /// <exception cref="FormatException">The cloud has made what is no match.</exception>
    /// <exception cref="OperationCanceledException">The cloud does not say whether there is a match.</exception>
    public async Task<CloudDocument?> Meet(MatchConfig config, CancellationToken cancellation)
    {
        // Whoever has cancelled while the line was away comes no more.
        await Insist(async () => cancellation.IsCancellationRequested || await Announce(config));
        var decided = new TaskCompletionSource<CloudDocument?>(TaskCreationOptions.RunContinuationsAsynchronously);
        using var listening = cloud.Documents.Listen(DuelDocument.Of(config.MatchId!), match =>
        {
            try
            {
                var result = DuelDocument.ReadResult(match);
                // It may have been given up while the line was away. Whoever came and left at once has lost, and the winner hears of it at the board.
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
            if (!cancellation.IsCancellationRequested) await Task.WhenAny(decided.Task, Task.Delay(Patience, clock, cancellation));
            if (decided.Task.IsCompleted) return await decided.Task;
            var isLeaving = cancellation.IsCancellationRequested;
            if (await Insist(() => Matchmaker.TryVoidMatch(cloud.Functions, player, config.MatchId!, isLeaving))) return null;
            if (clock.GetUtcNow() - _pairedAt > LongestDoubt) throw new OperationCanceledException("The cloud does not say whether there is a match");
            // The match stands, and the news of it are on their way.
            if (isLeaving) await Task.WhenAny(decided.Task, Task.Delay(RetryPause, clock, CancellationToken.None));
        }
    }

    private async Task<bool> Announce(MatchConfig config)
    {
        await cloud.Documents.Write([DuelDocument.Announce(config.MatchId!, isFirst: config.Player1Id == player)], CancellationToken.None);
        return true;
    }

    private Task<T> Insist<T>(Func<Task<T>> ask) => clock.Insist(_pairedAt + LongestAbsence - clock.GetUtcNow(), ask);
}
