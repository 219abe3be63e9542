using Stagix;

namespace Varnolo.Core.Services;

/// <summary>A component of which one outlives all scenes. Any other copy removes its own node.</summary>
internal abstract class Stageton<T> : Stagelet where T : Stageton<T>, new()
{
    private static T? _instance;

    public static T Instance => _instance.OnStage() ?? (_instance = SceneSingletons.FindOrCreate<T>($"{typeof(T).Name} (singleton)"));

    protected override void Awake()
    {
        if (Instance == this) Node.SurviveSceneLoads();
        else Node.DestroyNow();
    }
}

/// <summary>A component of which one is found or made on first use and outlives all scenes; further copies are let be.</summary>
public abstract class StageletSingleton<TSelfType> : Stagelet where TSelfType : StageletSingleton<TSelfType>, new()
{
    private static TSelfType? _instance;

    public static TSelfType Instance => Existing ?? (_instance = SceneSingletons.FindOrCreate<TSelfType>(typeof(TSelfType).Name));

    /// <summary>The instance if there is one: for those who only take something back from it.</summary>
    protected static TSelfType? Existing => _instance.OnStage();
}

internal static class SceneSingletons
{
    /// <summary>The component if it still stands on the stage that runs now.</summary>
    public static T? OnStage<T>(this T? instance) where T : Stagelet =>
        instance is { IsDestroyed: false, IsOnNode: true } && instance.Node.Stage == Stage.Current ? instance : null;

    /// <summary>The first one in the loaded scenes, or a new one on a node of its own; either outlives them.</summary>
    public static T FindOrCreate<T>(string name) where T : Stagelet, new()
    {
        var scenes = Stage.Current.Scenes;
        if (scenes.FindFirst<T>() is { } found)
        {
            found.Node.SurviveSceneLoads();
            return found;
        }
        var made = new T();
        scenes.Persistent.Add(new Stagenode(name) { made });
        return made;
    }
}
