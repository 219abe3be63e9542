using Stagix;

namespace Varnolo.Core.Services;

/// <summary>A component that manages one aspect of its scene. The scene's <see cref="Initializer"/> starts it.</summary>
public abstract class Manager : StageletServiceReceiver
{
    public virtual void Initialize() { }

    /// <summary>Called after all managers of the scene have been initialised.</summary>
    public virtual void AfterInitialized() { }
}

/// <summary>A manager that can be accessed from anywhere. The instance is null if no loaded scene has one.</summary>
public abstract class Manager<T> : Manager where T : Manager<T>
{
    public static T? Instance
    {
        get
        {
            field = field.IfAlive() ?? Stage.Current.Scenes.FindFirst<T>();
            return field;
        }
        set;
    }
}

/// <summary>A data asset that an <see cref="Initializer"/> initialises once for the whole process.</summary>
public interface Singleton
{
    void Initialize();
}

/// <summary>Initialises the managers on its node and below, one after the other, when its scene starts.</summary>
public sealed class Initializer : Stagelet
{
    /// <summary>The image for the mouse pointer, or null to leave it unchanged.</summary>
    public Sprite? Cursor { get; init; }

    /// <summary>The maximum number of frames per second, or null for the screen's rate.</summary>
    public int? FrameRate { get; init; }

    /// <summary>
    /// Assets for the whole process. Each <see cref="Singleton"/> is initialised after the managers but before
    /// <see cref="Manager.AfterInitialized"/>. Other assets are ignored.
    /// </summary>
    public IReadOnlyList<Stageasset> SingletonScriptables { get; init; } = [];

    protected override void Awake()
    {
        ForEachManager(static manager => manager.Initialize());
        if (Cursor != null) Stage.ShowPointer(Cursor);
        if (FrameRate != null) Stage.Quality = Stage.Quality with { FrameRate = FrameRate };
        foreach (var singleton in SingletonScriptables.OfType<Singleton>()) singleton.Initialize();
        ForEachManager(static manager => manager.AfterInitialized());
    }

    private void ForEachManager(Action<Manager> action)
    {
        foreach (var manager in Node.AllBelow<Manager>().ToArray())
        {
            try
            {
                action(manager);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[Initializer] {manager.GetType().Name} failed to initialise");
            }
        }
    }
}
