using Stagix;

namespace Varnolo.Ui.Map;

/// <summary>The menu with the map, for the main scene.</summary>
public static class MapViews
{
    public static IEnumerable<Stagenode> Build() => [new SagaMenu()];
}
