using Varnolo.Core.Utilities;
using Varnolo.Players.Sessions;
using Varnolo.Save.Data;
using Varnolo.Settings;

namespace Varnolo.Tests.Players;

public class SessionTests
{
    private readonly TestClock _clock = new();
    private readonly SessionsDataProvider _sessions;

    public SessionTests() => _sessions = new(_clock);

    private DateTime Now => _clock.Now.UtcDateTime;

    [Fact]
    public void A_session_that_ends_tells_how_long_was_played_today()
    {
        SessionCompleteCallBackData? told = null;
        _sessions.OnSessionComplete += data => told = data;
        _sessions.EndSession(3);
        Assert.Null(told);

        // The log holds one day, so how long the player has been here it must be told.
        _sessions.FirstPlayed = Now.AddDays(-2.5);
        _sessions.AddSession(new Session { CreatedAt = Now.AddHours(-21), EndedAt = Now.AddHours(-20) });
        _sessions.AddSession();
        _clock.Now += TimeSpan.FromMinutes(20);
        _sessions.EndSession(3);
        Assert.Equal((3, 2, 20), (told!.LastLevel, told.DaysPlayed, told.MinutesPlayedOnLastDay));

        var again = new SessionsDataProvider(_clock);
        again.DeserializeFromString(_sessions.SerializeToString());
        Assert.Equal(_sessions.Sessions[1].Id, Assert.Single(again.Sessions).Id);
    }

    [Fact]
    public void Impossible_times_of_the_cloud_are_mended()
    {
        _sessions.ConvertFromCloudFirestore(new FirestoreSessionData
        {
            SessionDatum = [new() { CreatedAt = new(1, 0), EndedAt = new(long.MaxValue, 0), Id = "a", LevelAtEndOfSession = 4 }],
        });
        var session = Assert.Single(_sessions.Sessions);
        Assert.Equal((Now, DateTime.MinValue, "a", 4), (session.CreatedAt, session.EndedAt, session.Id, session.LevelAtEndOfSession));
    }

    [Fact]
    public void Who_minimises_the_window_or_leaves_ends_his_session_and_a_new_day_counts_anew()
    {
        using var run = new GameRun();
        var data = run.Save.PlayerSessionData;
        var counts = run.Get<GameSettings>().NotificationFrequencyData;
        var sessions = data.TotalNumberOfSessions;
        counts[NotificationType.LivesFull] = 3;
        run.Host.Stage.IsPaused = true;
        run.Host.Stage.IsPaused = false;
        Assert.Equal((sessions + 1, 3), (data.TotalNumberOfSessions, counts[NotificationType.LivesFull]));
        try
        {
            GameClock.Shift = TimeSpan.FromDays(1);
            run.Save.CheckDay();
            Assert.Equal((1, 0), (data.DayOfLastSession, counts[NotificationType.LivesFull]));
            data.StartCurrentSession();
        }
        finally
        {
            GameClock.Shift = TimeSpan.Zero;
        }
        // That clock was ahead. The record is refused if it has lasted less than no time.
        data.UpdateTotalTimePlayed();
        Assert.InRange(data.TotalTimePlayerPlayed, TimeSpan.Zero, TimeSpan.FromMinutes(5));
    }
}
