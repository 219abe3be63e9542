using Varnolo.Players.Sessions;
using Varnolo.Save.Data;

namespace Varnolo.Tests.Players;

public class SessionTests
{
    private readonly SessionsDataProvider _sessions = new();

    [Fact]
    public void A_session_that_ends_tells_how_long_was_played_today()
    {
        SessionCompleteCallBackData? told = null;
        _sessions.OnSessionComplete += data => told = data;
        _sessions.EndSession(3);
        Assert.Null(told);

        // The log holds one day, so how long the player has been here it must be told.
        _sessions.FirstPlayed = DateTime.UtcNow.AddDays(-2.5);
        var day = DateTime.UtcNow.Date;
        _sessions.AddSession(new Session { CreatedAt = day.AddHours(-9), EndedAt = day.AddHours(-8) });
        _sessions.AddSession(new Session { CreatedAt = DateTime.UtcNow.AddMinutes(-20) });
        _sessions.EndSession(3);
        Assert.Equal((3, 2, 20), (told!.LastLevel, told.DaysPlayed, told.MinutesPlayedOnLastDay));

        var again = new SessionsDataProvider();
        again.DeserializeFromString(_sessions.SerializeToString());
        Assert.Equal(_sessions.Sessions[1].Id, Assert.Single(again.Sessions).Id);
    }

    [Fact]
    public void Impossible_times_of_the_cloud_are_mended()
    {
        _sessions.ConvertFromCloudFirestore(new FirestoreSessionData { SessionDatum = [new() { CreatedAt = new(1, 0), EndedAt = new(long.MaxValue, 0), Id = "a", LevelAtEndOfSession = 4 }] });
        var session = Assert.Single(_sessions.Sessions);
        Assert.Equal((DateTime.MinValue, "a", 4), (session.EndedAt, session.Id, session.LevelAtEndOfSession));
        Assert.InRange(session.CreatedAt, DateTime.UtcNow.AddMinutes(-1), DateTime.UtcNow);
    }
}
