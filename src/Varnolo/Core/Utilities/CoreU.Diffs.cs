namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>One line by which two texts differ.</summary>
    public sealed record Diff(Diff.Type Kind, string Value, int Line)
    {
        public enum Type { Add, Remove, Change }

        public override string ToString() => $"{(Kind switch { Type.Add => '+', Type.Remove => '-', _ => '~' })} {Value}";
    }

    /// <summary>Nobody compares texts by their lines yet, so this finds no differences.</summary>
    public static List<Diff> GetDiffs(string text1, string text2, params char[] separators) => [];
}
