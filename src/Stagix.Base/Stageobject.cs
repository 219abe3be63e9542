namespace Stagix;

/// <summary>What lives on a stage and can be destroyed: nodes and their components.</summary>
public abstract class Stageobject
{
    public bool IsDestroyed { get; private protected set; }
}

public static class StageobjectExtensions
{
    /// <summary>The object, or null when it is missing or destroyed: <c>_target.Live()?.Show()</c>.</summary>
    public static T? Live<T>(this T? thing) where T : Stageobject => thing is { IsDestroyed: false } ? thing : null;
}
