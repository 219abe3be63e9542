using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Reported when the player requests a room to play with a friend.</summary>
public sealed class PwfCreateRoomClickEvent(PwfRoomEventData data) : AnalyticEvent(Constants.Events.CreateRoom, new()
{
    [Parameter.CodeUsed] = data.RoomCode,
    [Parameter.IsSuccessful] = data.IsSuccessful,
    [Parameter.FailedReason] = data.ReasonIfFailed,
    [Parameter.RoomType] = data.RoomType,
    [Parameter.GemsUsed] = data.GemsUsed,
});

/// <summary>Reported when the player enters a friend's code.</summary>
public sealed class PwfJoinClickEvent(PwfRoomEventData data) : AnalyticEvent(Constants.Events.JoinRoom, new()
{
    [Parameter.CodeUsed] = data.RoomCode,
    [Parameter.IsSuccessful] = data.IsSuccessful,
    [Parameter.FailedReason] = data.ReasonIfFailed,
});

public sealed record PwfRoomEventData(string? RoomCode, bool IsSuccessful, string? ReasonIfFailed, string? RoomType = null, int? GemsUsed = 0);

/// <summary>Reported when a room is closed before anyone has played in it.</summary>
/// <param name="eventName">Usually <see cref="Constants.Events.ClosedRoom"/>.</param>
/// <param name="reason">"user_clicked_cancel" or "room_timed_out".</param>
public sealed class PwfRoomCloseEvent(string eventName, string? reason) : AnalyticEvent(eventName, new() { [Parameter.Reason] = reason });
