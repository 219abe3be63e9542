using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>A thing on the stage by its way there, or any other object as long as it lives.</summary>
internal sealed class GeneralObject
{
    private readonly SceneObject _sceneObject = new();
    private object? _uObject;

    public bool IsNull => _uObject == null && _sceneObject.IsNull;

    /// <summary>What is no part of the stage.</summary>
    internal object? Asset => _uObject;

    public void Set(object? thing)
    {
        var isOnStage = SceneObject.IsSceneObject(thing);
        _uObject = isOnStage ? null : thing;
        _sceneObject.Set(isOnStage ? thing : null);
    }

    public object? Get() => _uObject is not (null or Stageobject { IsDestroyed: true }) ? _uObject : _sceneObject.TryGet();
}

/// <summary>A place inside such an object: the names of public members, one in the other.</summary>
internal sealed class GeneralObjectPath(string path = "")
{
    public GeneralObject GeneralObject { get; } = new();

    /// <summary>An element of a list may be written as "/Element 2", too.</summary>
    public string Path { get; } = path.Replace("/Element ", "-");

    public object? Get() => GeneralObject.Get() is { } target ? CoreU.Field.GetFieldContentViaPath(target, Path) : null;

    public void Set(object? value)
    {
        if (GeneralObject.Get() is { } target) CoreU.Field.SetFieldContentViaPath(target, Path, value);
    }
}
