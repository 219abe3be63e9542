namespace Stagix;

/// <summary>The base class of everything on a stage that can be destroyed: nodes and their components.</summary>
public abstract class Stageobject
{
    public bool IsDestroyed { get; private protected set; }
}

public static class StageobjectExtensions
{
    /// <summary>Returns the object, or null if it is missing or destroyed. For example <c>_target.IfAlive()?.Show()</c>.</summary>
    public static T? IfAlive<T>(this T? thing) where T : Stageobject => thing is { IsDestroyed: false } ? thing : null;
}
