namespace Varnolo.Match.Online;

internal static class MatchmakingManagerExtensions
{
    /// <summary>Another name for <see cref="MatchmakingManager.FindStranger"/>.</summary>
    /// <param name="roomCode">Ignored, because any opponent will do.</param>
    public static void FindMatch(this MatchmakingManager matchmaking, string roomCode, float matchmakingDurationSeconds) =>
        matchmaking.FindStranger(matchmakingDurationSeconds);
}
