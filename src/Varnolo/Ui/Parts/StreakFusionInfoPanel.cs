using Stagix;
using Varnolo.Art;
using Varnolo.LiveOps.Streaks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>The winning streak that depends on a level: how many wins in a row the player has and needs.</summary>
internal static class StreakFusionInfoPanel
{
    public static ProgressBar BuildBar(int goal, int current) => new(goal, current, TreasureArt.Flame) { ColorScheme = ColorScheme.Opponent };

    /// <summary>For players who are about to play, or to lose, the level. Empty if no streak depends on it.</summary>
    public static Stagenode[] Build(IStreakFusionService streaks, int level) =>
        streaks.DependsOn(level) && streaks.IsActive(out var goal, out var current) ? [BuildBar(goal, current)] : [];
}
