using System.Globalization;
using System.Text.RegularExpressions;

namespace Varnolo.Core.Utilities;

/// <summary>Versions compare piece by piece, a letter by its place in the alphabet. 1.2 is lower than 1.2.0.</summary>
public static partial class CoreU
{
    /// <summary>The version in numbers; a piece that begins with a letter counts as that letter's code.</summary>
    public static int[] SplitVersion(string version) =>
        [.. AnyLetter().Replace(version, ".$0").Split('.').Select(static piece =>
            int.TryParse(piece, CultureInfo.InvariantCulture, out var number) ? number : piece[0])];

    public static int CompareVersionSplits(int[] a, int[] b) => Math.Sign(a.AsSpan().SequenceCompareTo(b));

    public static bool IsVersionAboveMinVersion(string version, string minVersion, bool include = true) =>
        CompareVersions(version, minVersion) >= (include ? 0 : 1);

    public static bool IsVersionBelowMaxVersion(string version, string maxVersion, bool include = true) =>
        CompareVersions(version, maxVersion) <= (include ? 0 : -1);

    private static int CompareVersions(string a, string b) => CompareVersionSplits(SplitVersion(a), SplitVersion(b));

    [GeneratedRegex("[a-zA-Z]")]
    private static partial Regex AnyLetter();
}
