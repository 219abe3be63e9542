namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="EventsProfile"/> that the game doesn't use.</summary>
internal static class EventsProfileExtensions
{
    extension(EventsProfile profile)
    {
        public List<string> GetEventIds() => profile.Events.ConvertAll(static save => save.EventId);

        /// <summary>Returns the time when the event ends, or the minimum time if the event is unknown.</summary>
        public DateTime GetEndTime(string id) => profile.Events.Find(save => save.EventId == id)?.EndTime ?? DateTime.MinValue;

        public bool IsActive(string id) => profile.GetEndTime(id) > GameClock.UtcNow;

        /// <summary>Whether the event can start. Only one event of a group can be active at a time.</summary>
        public bool CanActivate(string id, string? group)
        {
            if (profile.IsActive(id)) return false;
            var isGroupActive = !string.IsNullOrEmpty(group) && profile.Events.Exists(save => save.GroupId == group && save.EndTime > GameClock.UtcNow);
            return !isGroupActive;
        }

        public void EndExpiredEvents()
        {
            foreach (var save in profile.Events.FindAll(static save => save.EndTime <= GameClock.UtcNow)) profile.ClearEventData(save.EventId);
        }

        public void ClearEventData(string id)
        {
            if (!profile.PastEvents.Contains(id)) profile.PastEvents.Add(id);
            profile.Events.RemoveAll(save => save.EventId == id);
        }

        public void SaveEventData(string id, DateTime end, string group)
        {
            profile.Events.RemoveAll(save => save.EventId == id);
            profile.Events.Add(new(id, end.Ticks, group));
        }

        public void ClearAll() => profile.Events.Clear();
    }
}
