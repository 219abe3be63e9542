using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Session.Levels;

/// <summary>Other ways to look up lessons and goals.</summary>
public static class BoardRulesExtensions
{
    extension(IBoardRulesUnlockConfigDataProvider lessons)
    {
        public bool TryGetRuleUnlockSetForLevel(int level, [NotNullWhen(true)] out BoardRulesUnlockSet? set)
        {
            set = lessons.FindLesson(level);
            return set != null;
        }

        /// <summary>Whether the level has a lesson.</summary>
        public bool IsLevelABoardRuleLevel(int level) => lessons.FindLesson(level) != null;

        /// <summary>Whether the level has a lesson with this victory view.</summary>
        /// <param name="victoryViewName">One of <see cref="BoardRuleVictoryView"/>.</param>
        public bool IsVictoryViewSpecified(int level, string victoryViewName) =>
            lessons.FindLesson(level) is { } lesson && lesson.UnlockCriteria?.VictoryView == victoryViewName;

        /// <summary>Finds the rules of the older board that start with this level. Returns whether the level has a lesson.</summary>
        public bool TryGetUnlockRuleOnStart(int level, out HashSet<string> rules)
        {
            var lesson = lessons.FindLesson(level);
            rules = [.. lesson?.UnlockRuleOnStart ?? []];
            return lesson != null;
        }

        /// <summary>Finds all lessons about boosts and perks. Returns whether there are any.</summary>
        public bool TryGetInventoryUnlockSet(out List<BoardRulesUnlockSet> sets)
        {
            sets = lessons.BoostLessons;
            return sets.Count > 0;
        }

        public List<BoardRulesUnlockSet> GetAllRuleUnlockSetsOfTypeLevel() => lessons.RuleLessons;

        /// <summary>Finds the last level in which the player learns something.</summary>
        public bool TryGetMaxUnlockLevel(out int level) => TryGetValue(lessons.Data.BoardRulesUnlockSets?.Max(static set => set.UnlockCriteria?.Level), out level);
    }

    public static bool TryGetMaxGoalLevel(this ILevelGoalDialogueConfigDataProvider goals, out int level) =>
        TryGetValue(goals.Data.LevelGoalDialogues?.Max(static item => item.Level), out level);

    private static bool TryGetValue(int? number, out int value)
    {
        value = number ?? 0;
        return number != null;
    }
}
