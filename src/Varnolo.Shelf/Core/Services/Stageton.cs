using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// A component whose instance is found or created on first use and survives scene changes. Unlike with <see cref="StageletSingleton{TSelfType}"/>, additional
/// instances destroy their nodes.
/// </summary>
internal abstract class Stageton<T> : Stagelet where T : Stageton<T>, new()
{
    private static T? _instance;

    public static T Instance
    {
        get
        {
            _instance = _instance.OnStage() ?? SceneSingletons.FindOrCreate<T>($"{typeof(T).Name} (singleton)");
            return _instance;
        }
    }

    protected override void Awake()
    {
        if (Instance == this) Node.SurviveSceneLoads();
        else Node.DestroyNow();
    }
}
