/*
 * Checks how playing sessions are timed, counted and restored. The first two tests drive a
 * SessionsDataProvider with a TestClock that moves only when a test changes it. The other two
 * examine PlayerSessionData, once within a whole GameRun and once alone. The GameRun test moves
 * the static GameClock.Shift and must set it back to zero.
 */
using Varnolo.Core.Utilities;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Sessions;
using Varnolo.Save.Data;
using Varnolo.Settings;

namespace Varnolo.Tests.Players;

public class SessionTests
{
    private readonly TestClock _clock = new();
    private readonly SessionsDataProvider _sessions;

    /// <summary>
    /// The provider is created here because a field initializer can't refer to another instance
    /// field.
    /// </summary>
    public SessionTests() => _sessions = new(_clock);

    private DateTime Now => _clock.Now.UtcDateTime;

    [Fact]
    public void Ending_a_session_reports_the_days_total_playing_time()
    {
        SessionCompleteCallBackData? report = null;
        _sessions.OnSessionComplete += data => report = data;
        // No session has been started, so ending one must not raise the event.
        _sessions.EndSession(3);
        Assert.Null(report);

        // The log covers only one day, so the date of the first session is set separately.
        _sessions.FirstPlayed = Now.AddDays(-2.5);
        // This hour of play is in the list, but it belongs to the previous day. It adds nothing to
        // the 20 minutes reported below, and it is missing after the restoration, where only the
        // second session is left.
        _sessions.AddSession(new Session { CreatedAt = Now.AddHours(-21), EndedAt = Now.AddHours(-20) });
        _sessions.AddSession();
        _clock.Now += TimeSpan.FromMinutes(20);
        _sessions.EndSession(3);
        Assert.Equal(3, report!.LastLevel);
        Assert.Equal(2, report.DaysPlayed);
        Assert.Equal(20, report.MinutesPlayedOnLastDay);

        var restored = new SessionsDataProvider(_clock);
        restored.DeserializeFromString(_sessions.SerializeToString());
        Assert.Equal(_sessions.Sessions[1].Id, Assert.Single(restored.Sessions).Id);
    }

    [Fact]
    public void Impossible_session_times_from_the_cloud_are_corrected()
    {
        // The start is implausibly early, and the end is too large for a DateTime. The start
        // becomes the current time and the end becomes DateTime.MinValue, while the ID and level
        // are kept.
        _sessions.ConvertFromCloudFirestore(new FirestoreSessionData
        {
            SessionDatum = [new() { CreatedAt = new(1, 0), EndedAt = new(long.MaxValue, 0), Id = "a", LevelAtEndOfSession = 4 }],
        });
        var session = Assert.Single(_sessions.Sessions);
        Assert.Equal(Now, session.CreatedAt);
        Assert.Equal(DateTime.MinValue, session.EndedAt);
        Assert.Equal("a", session.Id);
        Assert.Equal(4, session.LevelAtEndOfSession);
    }

    [Fact]
    public void A_new_session_keeps_the_notification_counts_but_a_new_day_resets_them()
    {
        using var run = new GameRun();
        var data = run.Save.PlayerSessionData;
        var counts = run.Get<GameSettings>().NotificationFrequencyData;
        var sessions = data.TotalNumberOfSessions;
        counts[NotificationType.LivesFull] = 3;
        // Pausing and resuming the stage begins another session, so the total grows by one. The
        // notification count of 3 must outlast this and fall to 0 only on the next day.
        run.Host.Stage.IsPaused = true;
        run.Host.Stage.IsPaused = false;
        Assert.Equal(sessions + 1, data.TotalNumberOfSessions);
        Assert.Equal(3, counts[NotificationType.LivesFull]);
        try
        {
            GameClock.Shift = TimeSpan.FromDays(1);
            run.Save.StartNewDayIfNeeded();
            Assert.Equal(1, data.DayOfLastSession);
            Assert.Equal(0, counts[NotificationType.LivesFull]);
            // Started while the clock is a day ahead, so that the session ends before its start
            // once the shift is removed.
            data.StartCurrentSession();
        }
        finally
        {
            GameClock.Shift = TimeSpan.Zero;
        }
        // The clock was ahead when this session started. A record with a negative duration would be refused.
        data.EndCurrentSession();
        Assert.InRange(data.TotalTimePlayerPlayed, TimeSpan.Zero, TimeSpan.FromMinutes(5));
    }

    [Fact]
    public void Only_the_last_thousand_durations_are_kept_but_all_sessions_are_counted()
    {
        var data = new PlayerSessionData();
        // This adds 1001 sessions, lasting 0 to 1000 minutes. The oldest, with 0 minutes, is
        // dropped, which leaves 1 to 1000, but the total remains 1001.
        for (var minutes = 0; minutes <= 1000; minutes++) data.AddSession(minutes);
        var restored = new PlayerSessionData();
        restored.Deserialize(data.Serialize());
        Assert.Equal(Enumerable.Range(1, 1000), restored.SessionsDuration);
        Assert.Equal(1001, restored.TotalNumberOfSessions);
    }
}
