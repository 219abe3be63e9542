using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Session.Levels;

/// <summary>Other ways to look up topics and goals.</summary>
public static class BoardRulesExtensions
{
    extension(IBoardRulesUnlockConfigDataProvider topics)
    {
        public bool TryGetRuleUnlockSetForLevel(int level, [NotNullWhen(true)] out BoardRulesUnlockSet? set)
        {
            set = topics.FindTopic(level);
            return set != null;
        }

        /// <summary>Whether the level has a topic.</summary>
        public bool IsLevelABoardRuleLevel(int level) => topics.FindTopic(level) != null;

        /// <summary>Whether the level has a topic with this victory view.</summary>
        /// <param name="victoryViewName">One of <see cref="BoardRuleVictoryView"/>.</param>
        public bool IsVictoryViewSpecified(int level, string victoryViewName) =>
            topics.FindTopic(level) is { } topic && topic.UnlockCriteria?.VictoryView == victoryViewName;

        /// <summary>Finds the rules of the older board that start with this level. Returns whether the level has a topic.</summary>
        public bool TryGetUnlockRuleOnStart(int level, out HashSet<string> rules)
        {
            var topic = topics.FindTopic(level);
            rules = [.. topic?.UnlockRuleOnStart ?? []];
            return topic != null;
        }

        /// <summary>Finds all topics about boosts and perks. Returns whether there are any.</summary>
        public bool TryGetInventoryUnlockSet(out List<BoardRulesUnlockSet> sets)
        {
            sets = topics.BoostTopics;
            return sets.Count > 0;
        }

        public List<BoardRulesUnlockSet> GetAllRuleUnlockSetsOfTypeLevel() => topics.RuleTopics;

        /// <summary>Finds the last level in which the player learns something.</summary>
        public bool TryGetMaxUnlockLevel(out int level) =>
            TryGetValue(topics.Data.BoardRulesUnlockSets?.Max(static set => set.UnlockCriteria?.Level), out level);
    }

    public static bool TryGetMaxGoalLevel(this ILevelGoalDialogueConfigDataProvider goals, out int level) =>
        TryGetValue(goals.Data.LevelGoalDialogues?.Max(static item => item.Level), out level);

    private static bool TryGetValue(int? number, out int value)
    {
        value = number ?? 0;
        return number != null;
    }
}
