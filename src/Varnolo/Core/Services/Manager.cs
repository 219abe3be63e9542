using Stagix;

namespace Varnolo.Core.Services;

/// <summary>A component that looks after one matter of its scene. The scene's <see cref="Initializer"/> starts it.</summary>
public abstract class Manager : StageletServiceReceiver
{
    public virtual void Initialize() { }

    /// <summary>Called when all managers of the scene are initialised.</summary>
    public virtual void AfterInitialized() { }
}

/// <summary>A manager that everybody can reach. Without one in the loaded scenes there is no instance.</summary>
public abstract class Manager<T> : Manager where T : Manager<T>
{
    public static T? Instance
    {
        get => field.Live() ?? (field = Stage.Current.Scenes.FindFirst<T>());
        set;
    }
}

/// <summary>Starts the managers on its node and below it, one after the other, when its scene wakes.</summary>
public sealed class Initializer : Stagelet
{
    /// <summary>The look of the mouse pointer; null leaves it as it is.</summary>
    public Sprite? Cursor { get; init; }

    /// <summary>The most frames a second; null for as many as the screen shows.</summary>
    public int? FrameRate { get; init; }

    /// <summary>Assets of the whole process, set up before the managers hear that all are initialised. Those that are no <see cref="Singleton"/> are left alone.</summary>
    public IReadOnlyList<Stageasset> SingletonScriptables { get; init; } = [];

    protected override void Awake()
    {
        Tell(static manager => manager.Initialize());
        if (Cursor != null) Stage.ShowPointer(Cursor);
        if (FrameRate != null) Stage.Quality = Stage.Quality with { FrameRate = FrameRate };
        foreach (var singleton in SingletonScriptables.OfType<Singleton>()) singleton.Initialize();
        Tell(static manager => manager.AfterInitialized());
    }

    private void Tell(Action<Manager> step)
    {
        foreach (var manager in Node.AllBelow<Manager>().ToArray())
        {
            try
            {
                step(manager);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[Initializer] {manager.GetType().Name} failed to initialise");
            }
        }
    }
}
