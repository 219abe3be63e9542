using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>A reference to an object on the stage by its path, or to any other object in memory.</summary>
internal sealed class GeneralObject
{
    private readonly SceneObject _sceneObject = new();
    private object? _uObject;

    public bool IsNull => _uObject == null && _sceneObject.IsNull;

    /// <summary>The object if it isn't part of the stage, otherwise null.</summary>
    internal object? Asset => _uObject;

    public void Set(object? thing)
    {
        var isOnStage = SceneObject.IsSceneObject(thing);
        _uObject = isOnStage ? null : thing;
        _sceneObject.Set(isOnStage ? thing : null);
    }

    public object? Get() => _uObject is not (null or Stageobject { IsDestroyed: true }) ? _uObject : _sceneObject.TryGet();
}

/// <summary>A value within such an object, identified by a path of public members.</summary>
internal sealed class GeneralObjectPath(string path = "")
{
    public GeneralObject GeneralObject { get; } = new();

    /// <summary>The path. List elements can also be written as "/Element 2".</summary>
    public string Path { get; } = path.Replace("/Element ", "-");

    public object? Get() => GeneralObject.Get() is { } target ? CoreU.Field.GetFieldContentViaPath(target, Path) : null;

    public void Set(object? value)
    {
        if (GeneralObject.Get() is { } target) CoreU.Field.SetFieldContentViaPath(target, Path, value);
    }
}
