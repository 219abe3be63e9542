using Newtonsoft.Json;

namespace Varnolo.Players.Profiles;

/// <summary>The player's current and past timed events.</summary>
public sealed class EventsProfile
{
    [JsonProperty("events")] public List<EventSave> Events { get; set; } = [];
    [JsonProperty("pastEvents")] public List<string> PastEvents { get; set; } = [];
}

/// <param name="EndTicks">When the event ends, in UTC ticks.</param>
public sealed record EventSave(
    [property: JsonProperty("eventId")] string EventId,
    [property: JsonProperty("endTime")] long EndTicks,
    [property: JsonProperty("groupId")] string GroupId)
{
    [JsonIgnore] public DateTime EndTime => new(Math.Clamp(EndTicks, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);
}
