using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// A component whose instance is found or created on first use and survives scene changes. Additional instances are ignored.
/// </summary>
public abstract class StageletSingleton<TSelfType> : Stagelet where TSelfType : StageletSingleton<TSelfType>, new()
{
    private static TSelfType? _instance;

    public static TSelfType Instance
    {
        get
        {
            _instance = Existing ?? SceneSingletons.FindOrCreate<TSelfType>(typeof(TSelfType).Name);
            return _instance;
        }
    }

    /// <summary>The instance, or null if there is none yet. Use this to remove something from it without creating one.</summary>
    protected static TSelfType? Existing => _instance.OnStage();
}

internal static class SceneSingletons
{
    /// <summary>Returns the component if it's still on the current stage, otherwise null.</summary>
    public static T? OnStage<T>(this T? instance) where T : Stagelet =>
        instance is { IsDestroyed: false, IsOnNode: true } && instance.Node.Stage == Stage.Current ? instance : null;

    /// <summary>
    /// Returns the first instance in the loaded scenes, or else a new one on its own node. Either one survives scene changes.
    /// </summary>
    public static T FindOrCreate<T>(string name) where T : Stagelet, new()
    {
        var scenes = Stage.Current.Scenes;
        if (scenes.FindFirst<T>() is { } found)
        {
            found.Node.SurviveSceneLoads();
            return found;
        }
        var created = new T();
        scenes.Persistent.Add(new Stagenode(name) { created });
        return created;
    }
}
