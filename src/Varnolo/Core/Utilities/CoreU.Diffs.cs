namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>A line that differs between two texts.</summary>
    public sealed record Diff(Diff.Type Kind, string Value, int Line)
    {
        public enum Type { Add, Remove, Change }

        public override string ToString() => $"{(Kind switch { Type.Add => '+', Type.Remove => '-', _ => '~' })} {Value}";
    }

    /// <summary>Always returns an empty list, because nothing needs this comparison yet.</summary>
    public static List<Diff> GetDiffs(string text1, string text2, params char[] separators) => [];
}
