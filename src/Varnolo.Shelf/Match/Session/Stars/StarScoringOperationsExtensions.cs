using Varnolo.Match.Engine;

namespace Varnolo.Match.Session.Stars;

/// <summary>Members of <see cref="StarScoringOperations"/> that the game doesn't use.</summary>
public static class StarScoringOperationsExtensions
{
    extension(StarScoringOperations)
    {
        /// <summary>Returns whether the player has won any round, and the margins of the first round that they won.</summary>
        public static bool GetVictoryData(MatchData match, string? playerId, out int scoreDifference, out int scoreAboveTarget)
        {
            var victory = StarScoringOperations.GetVictoryScoring(points: default, match, playerId);
            scoreDifference = victory.ScoreDifference;
            scoreAboveTarget = victory.ScoreAboveTarget;
            return victory.HasVictory;
        }

        /// <summary>Gets both players' scores at the end of the first round that the player has won. Returns false if they haven't won any.</summary>
        public static bool GetFinalScores(MatchData match, string? playerId, out int playerScore, out int opponentScore)
        {
            var scores = StarScoringOperations.FindFinalScores(match, playerId);
            (playerScore, opponentScore) = scores ?? default;
            return scores != null;
        }

        /// <summary>Whether this is the player whose score a <see cref="ScoreVictoryMoveData"/> contains as "PlayerScore", not as "OpponentScore".</summary>
        public static bool IsPlayerInVictoryData(MatchData match, string? playerId) => playerId == match.MatchParameters.PlayerId;
    }
}
