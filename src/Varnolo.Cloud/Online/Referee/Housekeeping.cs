/*
 * Runs one maintenance pass over a cloud's database: daily wins and the queue first, then the due
 * matches in batches, each in its own call under its own lock. A cloud failure that isn't limited
 * to one match ends the pass early.
 */
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Regular maintenance of a cloud.</summary>
internal static class Housekeeping
{
    public static readonly TimeSpan Period = TimeSpan.FromMinutes(1);

    private const int MaxAtOnce = 500;

    public static async Task Sweep(ICloudDatabase database)
    {
        try
        {
            await database.Run(DailyWins.Forget);
            await database.Run(MatchQueue.DeleteStaleEntries, [CloudLocks.Queue]);
            List<string> due;
            // With 1200 due matches, the batches are 500, 500 and 200. Each check must postpone or
            // delete its match, or full batches would repeat endlessly.
            do
            {
                due = await database.Run(static session => MatchCleanup.FindDue(session, MaxAtOnce));
                foreach (var matchId in due) await Sweep(database, matchId);
            }
            while (due.Count == MaxAtOnce);
        }
        catch (CloudException exception)
        {
            // The next run tries again.
            Log.Warning($"[Housekeeping] Could not delete old matches: {exception.Message}");
        }
    }

    private static async Task Sweep(ICloudDatabase database, string matchId)
    {
        try
        {
            // Checks the due time again under the lock, because the match may have been
            // rescheduled since the query.
            await database.Run(session => MatchCleanup.Sweep(session, matchId), [CloudLocks.OfMatch(matchId)]);
        }
        catch (CloudException exception) when (exception.Code != CloudError.Unavailable)
        {
            // One broken match must not block the others. An update may have made its record unplayable, for example.
            Log.Warning($"[Housekeeping] Could not check match {matchId}, which is now due again tomorrow: {exception.Message}");
            // Otherwise the match would stay among the longest overdue and come back in the next
            // batch.
            await database.Run(session => MatchCleanup.PutOff(session, matchId));
        }
    }
}
