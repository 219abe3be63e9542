using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>
/// A serialisable reference to a node or component on the stage. It is looked up by its path in the node tree, first in its
/// original scene and then among the objects that persist between scenes.
/// </summary>
internal sealed class SceneObject
{
    [JsonProperty("sceneName")] public string SceneName { get; set; } = "";
    [JsonProperty("scenePath")] public string ScenePath { get; set; } = "";

    [JsonIgnore] public bool IsNull => ScenePath == "";

    [JsonIgnore] public string Name => ScenePath.FromLast("/");

    public static SceneObject Create(object? thing)
    {
        var reference = new SceneObject();
        reference.Set(thing);
        return reference;
    }

    /// <summary>Parses the result of <see cref="ToString"/>.</summary>
    public static SceneObject Parse(string text)
    {
        if (!text.Contains(':')) throw new FormatException($"'{text}' doesn't have the form SCENE:PATH");
        return new SceneObject { SceneName = text.To(":"), ScenePath = text.From(":") };
    }

    public static bool IsSceneObject(object? thing) => FindNode(thing)?.Scene is { IsLoaded: true, Name: not "" };

    /// <summary>Changes the reference. If the object is null or destroyed, the path becomes empty and the scene's name is kept.</summary>
    public void Set(object? thing)
    {
        if (thing is null or Stageobject { IsDestroyed: true })
        {
            ScenePath = "";
            return;
        }
        SceneName = NodeOf(thing).Scene?.Name ?? "";
        ScenePath = CoreU.GetScenePath(thing);
    }

    public bool IsSameAs(SceneObject other) => SceneName == other.SceneName && ScenePath == other.ScenePath;

    /// <summary>Returns the object. Throws if it no longer exists.</summary>
    public Stageobject Get() => TryGet() ?? throw new InvalidOperationException($"Unable to find SceneObject {ScenePath}");

    /// <summary>Returns the object, or null if it no longer exists.</summary>
    public Stageobject? TryGet()
    {
        if (IsNull) return null;
        var scenes = Stage.Current.Scenes;
        var originalScene = scenes.All.FirstOrDefault(scene => scene.Name == SceneName);
        return CoreU.GetByScenePath(ScenePath, originalScene?.Roots ?? []) ?? CoreU.GetByScenePath(ScenePath, scenes.Persistent.Roots);
    }

    public override string ToString() => $"{SceneName}:{ScenePath}";

    internal static Stagenode NodeOf(object thing) => FindNode(thing) ?? throw new ArgumentException($"{thing} is neither a node nor a component of the stage");

    private static Stagenode? FindNode(object? thing) => thing switch
    {
        Stagenode node => node,
        Stagelet { IsOnNode: true } component => component.Node,
        _ => null,
    };
}
