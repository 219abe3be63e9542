using Stagix;

namespace Varnolo.Ui.Toolkit.Pools;

/// <summary>Lends nodes from the scene's <see cref="Pool"/>, so that what comes and goes often is built once.</summary>
internal static class Pooler
{
    /// <summary>On a node of the pool or below it: sets back what the last user left.</summary>
    public interface IPoolObjectRecycler { void OnPoolerRecycle(Stagenode instance); }

    public static Pool Pool => Pool.Instance ?? throw new InvalidOperationException("There is no Pool object in the scene.");

    /// <param name="parent">Null for the top of the scene.</param>
    public static Stagenode Instantiate(Stagemold template, Stagenode? parent = null) => Pool.InstanceGet(template, parent);

    /// <summary>Answers the component of this kind on the node itself.</summary>
    public static T? Instantiate<T>(Stagemold template, Stagenode? parent = null) where T : class => Instantiate(template, parent).Get<T>();

    public static void Destroy(Stagenode instance) => Pool.InstanceReturn(instance);

    /// <summary>Takes it back after some seconds, unless it has been taken back and lent to somebody else by then.</summary>
    public static void Destroy(Stagenode instance, float seconds) => Pool.CallDestroyAfter(instance, seconds);
}
