namespace Varnolo.Players.Sessions;

/// <summary>Members of <see cref="ISessionDataProvider"/> that the game doesn't use.</summary>
internal static class SessionDataProviderExtensions
{
    extension(ISessionDataProvider provider)
    {
        /// <summary>Returns the length of a session, up to now if it is still running.</summary>
        public TimeSpan GetSessionLength(Session session) => (session.EndedAt == DateTime.MinValue ? GameClock.UtcNow : session.EndedAt) - session.CreatedAt;

        /// <summary>Returns the minutes of all sessions without their full hours: 65 minutes count as 5, as in the older records.</summary>
        public int MinutesPlayed() => provider.Sessions.Sum(session => provider.GetSessionLength(session).Minutes);

        /// <summary>Like <see cref="MinutesPlayed(ISessionDataProvider)"/>, but only for the sessions that ended in this period.</summary>
        public int MinutesPlayed(DateTime from, DateTime to) =>
            provider.Sessions.Where(session => session.EndedAt >= from && session.EndedAt <= to).Sum(session => provider.GetSessionLength(session).Minutes);
    }
}
