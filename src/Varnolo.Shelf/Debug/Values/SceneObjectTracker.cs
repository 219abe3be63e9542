using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>Identifies an object by its index in the tracker of its scene.</summary>
internal readonly record struct SceneTrackerAddress(string? Id, int Index)
{
    public bool IsNull => string.IsNullOrEmpty(Id);
}

/// <summary>Assigns indexes to objects in its scene, so that other objects can refer to them. References by path don't need a tracker.</summary>
internal sealed class SceneObjectTracker : Stagelet
{
    private readonly List<Stageobject> _sceneObjects = [];

    public static IEnumerable<SceneObjectTracker> Instances =>
        Stage.Current.Scenes.Roots.SelectMany(static root => root.AllBelow<SceneObjectTracker>(onlyActive: false));

    public string TrackerId { get; } = CoreU.RandomString(10);

    /// <summary>Returns the object's address. The first call assigns its index.</summary>
    public static SceneTrackerAddress GetSceneTrackerAddress(Stageobject? target)
    {
        if (target == null) return default;
        var scene = SceneObject.NodeOf(target).Scene;
        var tracker = Instances.FirstOrDefault(tracker => tracker.Node.Scene == scene)
            ?? throw new InvalidOperationException($"Unable to find a Scene Object Tracker in the same scene as the object {target}");
        if (!tracker._sceneObjects.Contains(target)) tracker._sceneObjects.Add(target);
        return new(tracker.TrackerId, tracker._sceneObjects.IndexOf(target));
    }

    public static Stageobject? GetSceneObject(SceneTrackerAddress address) =>
        Instances.FirstOrDefault(tracker => tracker.TrackerId == address.Id)?._sceneObjects.ElementAtOrDefault(address.Index);
}
