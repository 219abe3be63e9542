namespace Varnolo.Match.Online;

/// <summary>Other names for the searches of <see cref="MatchmakingManager"/>.</summary>
internal static class MatchmakingManagerExtensions
{
    extension(MatchmakingManager matchmaking)
    {
        /// <param name="roomCode">Ignored, because any opponent will do.</param>
        public void FindMatch(string roomCode, float matchmakingDurationSeconds) => matchmaking.FindStranger(matchmakingDurationSeconds);

        public void CreatePwFMatch(float matchmakingDurationSeconds) => matchmaking.WaitForFriend(matchmakingDurationSeconds);

        public void JoinPwFMatch(string roomCode, float matchmakingDurationSeconds) => matchmaking.JoinFriend(roomCode, matchmakingDurationSeconds);
    }
}
