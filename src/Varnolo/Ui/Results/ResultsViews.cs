using Stagix;
using Varnolo.Ui.Results.Chests;

namespace Varnolo.Ui.Results;

/// <summary>The results menu and the popups of the star chest, for the main scene.</summary>
public static class ResultsViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new GameOverMenu(new VictoryTutorial(), new VictoryPvE(), new DefeatPvE(), new VictoryPvP(), new DefeatPvP(), new VictoryPwF(), new DefeatPwF()),
        new StarChestInfoPopup(),
        new StarChestTutorialPopup(),
    ];
}
