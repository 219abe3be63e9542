using System.Globalization;
using Newtonsoft.Json;
using Varnolo.Core.Utilities;
using Varnolo.Save;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Players.SaveGame;

/// <summary>When the player first started the game, and how long they have played since.</summary>
public sealed class PlayerSessionData
{
    private const int MaxDurations = 1000;

    /// <summary>When the player first started the game. Like all times here, in UTC.</summary>
    public DateTime DatePlayerJoinedGame { get; private set; } = GameClock.UtcNow;

    /// <summary>When the current session started, or the minimum time if none is running.</summary>
    public DateTime CurrentSessionStarted { get; private set; } = GameClock.UtcNow;
    public TimeSpan LongestSession { get; private set; }

    /// <summary>
    /// How many minutes each of the last 1,000 sessions lasted, without its full hours: 5 for 65 minutes. All saves and reports count like this.
    /// </summary>
    public List<int> SessionsDuration { get; private set; } = [];
    public TimeSpan TotalTimePlayerPlayed { get; private set; }
    public int TotalNumberOfSessions { get; private set; }

    /// <summary>The last day on which the player's return was reported, counted from the day on which they joined.</summary>
    public int DayOfLastSession { get; private set; }

    public string Serialize() => JsonConvert.SerializeObject(new SerializablePlayerSessionData(
        SaveDateTimeUtils.ToText(DatePlayerJoinedGame),
        SaveDateTimeUtils.ToText(CurrentSessionStarted),
        LongestSession.ToString("c", CultureInfo.InvariantCulture),
        TotalTimePlayerPlayed.ToString("c", CultureInfo.InvariantCulture),
        TotalNumberOfSessions,
        DayOfLastSession,
        SessionsDuration));

    /// <summary>Loads the record from JSON. Keeps the current values if it is invalid.</summary>
    public void Deserialize(string? text)
    {
        var isLoaded = TryLoad(SavedRecord.Read<SerializablePlayerSessionData>(text));
        if (!isLoaded) Log.Error($"PlayerSessionData: Failed validation on deserialize. Data string: {text}");
    }

    /// <summary>Loads the record. If it is invalid, returns false and keeps the current values.</summary>
    internal bool TryLoad(SerializablePlayerSessionData? stored)
    {
        if (stored is not { TotalNumberOfSessions: >= 0, DayOfLastSession: >= 0 }) return false;
        if (ReadTime(stored.DatePlayerJoinedGame) is not { } joined || joined > GameClock.UtcNow) return false;
        if (ReadTime(stored.CurrentSessionStarted) is not { } sessionStarted) return false;
        if (ReadSpan(stored.LongestSession) is not { } longestSession) return false;
        if (ReadSpan(stored.TotalTimePlayerPlayed) is not { } totalTime || totalTime < TimeSpan.Zero) return false;

        DatePlayerJoinedGame = joined;
        CurrentSessionStarted = sessionStarted;
        LongestSession = longestSession;
        TotalTimePlayerPlayed = totalTime;
        TotalNumberOfSessions = stored.TotalNumberOfSessions;
        DayOfLastSession = stored.DayOfLastSession;
        SessionsDuration = stored.SessionsDuration ?? [];
        return true;
    }

    public void StartCurrentSession() => CurrentSessionStarted = GameClock.UtcNow;

    /// <summary>Ends the current session and adds its duration to the total.</summary>
    public void EndCurrentSession(ITrackingManager? tracking = null)
    {
        if (CurrentSessionStarted == DateTime.MinValue) return;
        // The duration would be negative if the clock has been set back.
        var duration = (GameClock.UtcNow - CurrentSessionStarted).TakeLarger(TimeSpan.Zero);
        TotalTimePlayerPlayed += duration;
        // Leave out the full hours, see SessionsDuration.
        var minutesWithoutHours = duration.Minutes;
        AddSession(minutesWithoutHours, tracking);
        if (duration > LongestSession) LongestSession = duration;
        CurrentSessionStarted = DateTime.MinValue;
    }

    /// <summary>Counts a session, and records and reports its duration.</summary>
    public void AddSession(int minutes, ITrackingManager? tracking = null)
    {
        TotalNumberOfSessions++;
        SessionsDuration = [.. SessionsDuration.TakeLast(MaxDurations - 1), minutes];
        tracking?.LogSessionLength(TotalNumberOfSessions, minutes);
    }

    /// <summary>Reports once per day that the player has returned.</summary>
    /// <param name="notifications">The counts of today's notifications, which are reset on a new day.</param>
    public void StartNewDayIfNeeded(ITrackingManager? tracking = null, NotificationFrequencyData? notifications = null)
    {
        var day = GetNumberOfDaysSinceFirstJoining();
        if (DayOfLastSession >= day) return;
        tracking?.LogRetention(day);
        DayOfLastSession = day;
        notifications?.Reset();
    }

    /// <summary>Returns how many days ago, by UTC dates, the player first started the game.</summary>
    public int GetNumberOfDaysSinceFirstJoining() => Math.Max(0, (GameClock.UtcNow.Date - DatePlayerJoinedGame.Date).Days);

    private static DateTime? ReadTime(string? text) =>
        DateTime.TryParseExact(
                text, SaveDateTimeUtils.DateTimeFormat, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal,
                out var time)
            ? time
            : null;

    private static TimeSpan? ReadSpan(string? text) => TimeSpan.TryParseExact(text, "c", CultureInfo.InvariantCulture, out var span) ? span : null;
}

internal sealed record SerializablePlayerSessionData(
    string? DatePlayerJoinedGame, string? CurrentSessionStarted, string? LongestSession, string? TotalTimePlayerPlayed,
    int TotalNumberOfSessions, int DayOfLastSession, List<int>? SessionsDuration);
