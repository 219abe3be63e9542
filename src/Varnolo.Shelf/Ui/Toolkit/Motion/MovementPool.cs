namespace Varnolo.Ui.Toolkit.Motion;

internal static class MovementPool
{
    /// <summary>Returns the copy of a movement that all movers use. If the movement is such a copy itself, it is returned unchanged.</summary>
    public static T GetMovement<T>(T movement) where T : Movement => (T)movement.WorkingCopy;
}
