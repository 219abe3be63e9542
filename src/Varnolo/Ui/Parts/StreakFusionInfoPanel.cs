using Stagix;
using Varnolo.Art;
using Varnolo.LiveOps.Streaks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>The streak that a level is about: how many wins in a row there are, and are needed.</summary>
internal static class StreakFusionInfoPanel
{
    public static ProgressBar BuildBar(int goal, int current) => new(goal, current, TreasureArt.Flame) { Coat = Coat.Opponent };

    /// <summary>For who is about to play, or to lose, the level; nothing when no streak depends on it.</summary>
    public static Stagenode[] Build(IStreakFusionService streaks, int level) =>
        streaks.DependsOn(level) && streaks.IsActive(out var goal, out var current) ? [BuildBar(goal, current)] : [];
}
