using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Values;

/// <summary>Refers to an object on the stage by its path, and to any other object directly.</summary>
internal sealed class GeneralObject
{
    private readonly SceneObject _sceneObject = new();
    private object? _asset;

    public bool IsNull => _asset == null && _sceneObject.IsNull;

    /// <summary>The object if it isn't part of the stage, otherwise null.</summary>
    internal object? Asset => _asset;

    public void Set(object? target)
    {
        var isOnStage = SceneObject.IsSceneObject(target);
        _asset = isOnStage ? null : target;
        _sceneObject.Set(isOnStage ? target : null);
    }

    /// <summary>Returns the object, or null if it no longer exists.</summary>
    public object? Get()
    {
        var isOnStage = _asset == null;
        if (isOnStage) return _sceneObject.TryGet();
        return _asset is Stageobject { IsDestroyed: true } ? null : _asset;
    }
}

/// <summary>A value within a <see cref="GeneralObject"/>, identified by a path of public members.</summary>
internal sealed class GeneralObjectPath(string path = "")
{
    public GeneralObject GeneralObject { get; } = new();

    /// <summary>The path, such as "Steps-2" for element 2 of a list. The constructor converts "Steps/Element 2", as lists of members contain it.</summary>
    public string Path { get; } = path.Replace("/Element ", "-");

    public object? Get() => GeneralObject.Get() is { } target ? CoreU.Field.GetFieldContentViaPath(target, Path) : null;

    public void Set(object? value)
    {
        if (GeneralObject.Get() is { } target) CoreU.Field.SetFieldContentViaPath(target, Path, value);
    }
}
