using Stagix;

namespace Varnolo.Ui.Results;

/// <summary>The menu after a match, for the main scene.</summary>
public static class ResultsViews
{
    public static IEnumerable<Stagenode> Build() => [new GameOverMenu(new VictoryTutorial(), new VictoryPvE(), new DefeatPvE())];
}
