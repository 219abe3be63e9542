using Stagix;

namespace Varnolo.Ui.Toolkit.Pools;

/// <summary>Provides nodes from the scene's <see cref="Pool"/>, so that short-lived nodes are reused instead of rebuilt.</summary>
internal static class Pooler
{
    /// <summary>Implemented by components on or below a pooled node, to reset what the previous user has changed.</summary>
    public interface IPoolObjectRecycler { void OnPoolerRecycle(Stagenode instance); }

    public static Pool Pool => Pool.Instance ?? throw new InvalidOperationException("There is no Pool object in the scene.");

    /// <param name="parent">Null for the top level of the scene.</param>
    public static Stagenode Instantiate(Stagemold template, Stagenode? parent = null) => Pool.InstanceGet(template, parent);

    /// <summary>Creates a node and returns its component of this type, or null if it has none.</summary>
    public static T? Instantiate<T>(Stagemold template, Stagenode? parent = null) where T : class => Instantiate(template, parent).Get<T>();

    public static void Destroy(Stagenode instance) => Pool.InstanceReturn(instance);

    /// <summary>Returns the node to the pool after a number of seconds, unless it has been returned and reused by then.</summary>
    public static void Destroy(Stagenode instance, float seconds) => Pool.CallDestroyAfter(instance, seconds);
}
