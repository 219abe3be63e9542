using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Bans accounts that have wasted a stranger's time. They can't be matched with strangers for a while; see <see cref="MatchmakingPauses"/>.
/// </summary>
internal static class MatchmakingBans
{
    /// <summary>How often the duration of a ban can double.</summary>
    private const int MaxDoublings = 6;

    private static readonly TimeSpan ShortestDuration = TimeSpan.FromMinutes(1);

    public static readonly TimeSpan MaxDuration = ShortestDuration * (1 << MaxDoublings);

    /// <summary>Bans a player for a minute. This doesn't make later bans longer.</summary>
    public static void BeginShort(CloudSession session, string player) => MatchmakingPauses.Begin(session, player, ShortestDuration);

    /// <summary>Starts a ban that is twice as long as the last one, if that was less than a day ago.</summary>
    /// <param name="canBeExcused">Whether <see cref="ExcuseUnlessRepeated"/> can excuse the player immediately. Otherwise, it can't for ten minutes.</param>
    public static void BeginEscalating(CloudSession session, string player, bool canBeExcused = false)
    {
        var repetitions = BanHistory.AddBan(session, player, canBeExcused);
        var doublings = Math.Min(repetitions, MaxDoublings);
        MatchmakingPauses.Begin(session, player, ShortestDuration * (1 << doublings));
    }

    /// <summary>Bans a player who never joined their match. On a shared cloud, each repetition costs more.</summary>
    public static void BeginForAbsence(CloudSession session, string player)
    {
        // The player may have cancelled while offline, and should be excused when they report it.
        if (session.IsShared) BeginEscalating(session, player, canBeExcused: true);
        else BeginShort(session, player);
    }

    /// <summary>
    /// Lifts the ban of a player who has cancelled their search, unless they were already banned or excused in the last ten minutes. Bans for absence
    /// don't count.
    /// </summary>
    public static void ExcuseUnlessRepeated(CloudSession session, string player)
    {
        var isBanned = MatchmakingPauses.FindEnd(session, player) > session.Now.ToDateTime();
        if (!isBanned || !BanHistory.TryAddExcuse(session, player)) return;
        // Only lift a short ban. The player got a longer one for something else.
        MatchmakingPauses.EndIfShort(session, player, ShortestDuration);
    }
}
