/*
 * Represents one differing line as a record that prints its kind and value, such as "+ abc", but
 * leaves out Line.
 */
namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>A line that differs between two texts.</summary>
    public sealed record Diff(Diff.Type Kind, string Value, int Line)
    {
        public enum Type { Add, Remove, Change }

        public override string ToString() => $"{(Kind switch { Type.Add => '+', Type.Remove => '-', _ => '~' })} {Value}";
    }
}
