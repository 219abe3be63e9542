namespace Varnolo.Core.Utilities;

public static partial class Mathfx
{
    /// <summary>An axis of a vector, for the extension methods in Varnolo.Shelf.</summary>
    public enum Axis { X, Y, Z }
}
