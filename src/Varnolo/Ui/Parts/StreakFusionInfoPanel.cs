using Stagix;
using Varnolo.Art;
using Varnolo.LiveOps.Streaks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows the win streak that is at stake in the current level: how many wins in a row the player has, and how many they need.</summary>
internal static class StreakFusionInfoPanel
{
    public static ProgressBar BuildBar(int goal, int current) => new(goal, current, TreasureArt.Flame) { ColorScheme = ColorScheme.Opponent };

    /// <summary>Returns the panel for players who are about to play or lose a level. Empty if no streak is at stake in the level.</summary>
    public static Stagenode[] Build(IStreakFusionService streaks, int level) =>
        streaks.CountsForStreak(level) && streaks.Active is { } streak ? [BuildBar(streak.StreakGoal, streak.CurrentStreak)] : [];
}
