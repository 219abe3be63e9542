using Stagix;

namespace Varnolo.Debug.Essentials;

internal static class SceneNav
{
    /// <summary>Finds the component on a node with this name, at or below the parent.</summary>
    public static T? FindComponentNamed<T>(Stagenode parent, string name) where T : Stagelet =>
        parent.AllBelow<T>().FirstOrDefault(component => component.Node.Name == name);
}
