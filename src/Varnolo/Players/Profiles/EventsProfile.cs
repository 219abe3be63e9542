using Newtonsoft.Json;

namespace Varnolo.Players.Profiles;

/// <summary>The player's current and past timed events.</summary>
public sealed class EventsProfile
{
    [JsonProperty("events")] public List<EventSave> Events { get; set; } = [];
    [JsonProperty("pastEvents")] public List<string> PastEvents { get; set; } = [];

    public List<string> GetEventIds() => Events.ConvertAll(static save => save.EventId);

    /// <summary>Returns the time when the event ends, or the minimum time if the event is unknown.</summary>
    public DateTime GetEndTime(string id) => Events.Find(save => save.EventId == id)?.EndTime ?? DateTime.MinValue;

    public bool IsActive(string id) => GetEndTime(id) > GameClock.UtcNow;

    /// <summary>Whether the event can start. Only one event of a group can be active at a time.</summary>
    public bool CanActivate(string id, string? group)
    {
        if (IsActive(id)) return false;
        var isGroupActive = !string.IsNullOrEmpty(group) && Events.Exists(save => save.GroupId == group && save.EndTime > GameClock.UtcNow);
        return !isGroupActive;
    }

    public void EndExpiredEvents()
    {
        foreach (var save in Events.FindAll(static save => save.EndTime <= GameClock.UtcNow)) ClearEventData(save.EventId);
    }

    public void ClearEventData(string id)
    {
        if (!PastEvents.Contains(id)) PastEvents.Add(id);
        Events.RemoveAll(save => save.EventId == id);
    }

    public void SaveEventData(string id, DateTime end, string group)
    {
        Events.RemoveAll(save => save.EventId == id);
        Events.Add(new(id, end.Ticks, group));
    }

    public void ClearAll() => Events.Clear();
}

/// <param name="EndTicks">When the event ends, in UTC ticks.</param>
public sealed record EventSave(
    [property: JsonProperty("eventId")] string EventId,
    [property: JsonProperty("endTime")] long EndTicks,
    [property: JsonProperty("groupId")] string GroupId)
{
    [JsonIgnore] public DateTime EndTime => new(Math.Clamp(EndTicks, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
}
