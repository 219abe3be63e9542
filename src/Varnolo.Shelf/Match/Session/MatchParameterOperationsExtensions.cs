using Varnolo.Match.Engine;
using Varnolo.Save.Providers;

namespace Varnolo.Match.Session;

/// <summary>A member of <see cref="MatchParameterOperations"/> that the game doesn't use.</summary>
internal static class MatchParameterOperationsExtensions
{
    /// <summary>The lessons that may replace a level, in order of priority.</summary>
    private static readonly string[] Lessons = ["TakeOnePerk", BoostType.Incinerate, BoostType.Swap, BoostType.BackOne];

    /// <summary>Creates a level's match with the first lesson that the player hasn't completed, or without one if there is none.</summary>
    public static MatchParameters CreateFromConfigsWithTutorialOverride(
        this MatchParameterOperations matches, int level, string playerId, string opponentId, IProgressDataProvider progress, string? matchId = null)
    {
        var match = CreateLesson() ?? matches.CreateFromConfigs(level, playerId, opponentId);
        match.MatchId = matchId ?? match.MatchId;
        return match;

        MatchParameters? CreateLesson()
        {
            foreach (var key in Lessons)
                if (!progress.IsBoardRuleTutorialCompleted(key) && matches.Tutorials.TryGetTutorialMatchParametersByBoardRuleKey(key, out var lesson))
                {
                    Log.Info($"[MatchParameterOperations] Using tutorial override for level {level} with board rule '{key}'");
                    return matches.CreateLesson(lesson, level, playerId, opponentId);
                }
            return null;
        }
    }
}
