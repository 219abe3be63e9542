/*
 * Forwards three kinds of search to PvPManager: for a stranger, for a friend to wait for, and for
 * a friend's room to join. The manager's task is returned without being awaited here, so its
 * result, exceptions and cancellation reach the caller unchanged.
 */
namespace Varnolo.Match.Online;

/// <summary>Other names for the searches of <see cref="PvPManager"/>.</summary>
internal static class PvPManagerExtensions
{
    extension(PvPManager manager)
    {
        public Task<string?> FindMatch(TimeSpan botMatchTimeOut, CancellationToken manualCancellation) =>
            manager.FindStranger(botMatchTimeOut, manualCancellation);

        public Task<string?> CreatePwFMatch(TimeSpan roomTimeOut, Action? roomClosed, CancellationToken manualCancellation) =>
            manager.WaitForFriend(roomTimeOut, roomClosed, manualCancellation);

        public Task<string?> JoinPwFMatch(
            TimeSpan roomTimeOut, string roomCode, Action? roomUnavailable, Action<bool, string?>? joinComplete, CancellationToken manualCancellation) =>
            manager.JoinFriend(roomTimeOut, roomCode, roomUnavailable, joinComplete, manualCancellation);
    }
}
