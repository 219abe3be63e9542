using Stagix;

namespace Varnolo.Core.Services;

/// <summary>How components that exist once are found, or made when there is none.</summary>
internal static class SceneSingletons
{
    /// <summary>The instance if it is alive, else the first one in the loaded scenes.</summary>
    public static T? Find<T>(T? instance) where T : Stagelet => instance.Live() ?? Stage.Current.Scenes.FindFirst<T>();

    /// <summary>The same, but never none: a missing one is made on a node of its own that outlives all scenes.</summary>
    public static T FindOrCreate<T>(T? instance, string name) where T : Stagelet, new()
    {
        if (Find(instance) is { } found)
        {
            found.Node.SurviveSceneLoads();
            return found;
        }
        var node = new Stagenode(name);
        var made = new T();
        node.Add(made);
        Stage.Current.Scenes.Persistent.Add(node);
        return made;
    }
}

/// <summary>A manager that stands in a scene. Without one in the loaded scenes there is no instance.</summary>
public abstract class Manager<T> : StageletServiceReceiver where T : Manager<T>
{
    public static T? Instance
    {
        get => field = SceneSingletons.Find(field);
        set;
    }
}

/// <summary>A component of which one outlives all scenes. Any other copy removes its own node.</summary>
public abstract class Stageton<T> : Stagelet where T : Stageton<T>, new()
{
    private static T? _instance;
    private static bool _isCreating;

    public static T Instance
    {
        get
        {
            if (_instance.Live() is { } living) return living;
            _isCreating = true;
            try
            {
                return _instance = SceneSingletons.FindOrCreate<T>(null, $"{typeof(T).Name} (singleton)");
            }
            finally
            {
                _isCreating = false;
            }
        }
    }

    protected override void Awake()
    {
        if (!_isCreating && Instance != this) Node.DestroyNow();
    }
}

/// <summary>A component of which one is found or made on first use and outlives all scenes; further copies are let be.</summary>
public abstract class StageletSingleton<TSelfType> : Stagelet where TSelfType : StageletSingleton<TSelfType>, new()
{
    private static TSelfType? _instance;

    public static TSelfType Instance => _instance.Live() ?? (_instance = SceneSingletons.FindOrCreate<TSelfType>(null, typeof(TSelfType).Name));
}
