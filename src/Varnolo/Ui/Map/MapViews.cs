using Stagix;

namespace Varnolo.Ui.Map;

/// <summary>The map among the menus, for the main scene.</summary>
public static class MapViews
{
    public static IEnumerable<Stagenode> Build() => [new SagaMenu()];
}
