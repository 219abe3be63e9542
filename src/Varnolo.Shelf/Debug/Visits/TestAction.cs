using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>A step that performs another action. The game's own sessions contain the actions themselves.</summary>
internal sealed class TestAction(NavigationAction navigationAction) : TestPortion
{
    public NavigationAction NavigationAction { get; } = navigationAction;

    internal override bool IsUnderWay => NavigationAction.IsUnderWay;

    public override void Execute() => NavigationAction.Execute();

    public string GetDescription() => NavigationAction.GetDescription();

    internal override Difference? FindObstacle(Stage stage) => NavigationAction.FindObstacle(stage);

    internal override string Write() => NavigationAction.Write();
}
