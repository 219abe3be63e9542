using System.Globalization;
using System.Text.RegularExpressions;

namespace Varnolo.Core.Utilities;

/// <summary>Compares versions part by part. Letters are ordered alphabetically. 1.2 is lower than 1.2.0.</summary>
public static partial class CoreU
{
    /// <summary>Splits a version into numbers. A letter becomes its character code, and digits after it are ignored, so 1.2b3 equals 1.2b4.</summary>
    public static int[] SplitVersion(string version)
    {
        // Letters begin a part of their own: 1.2b3 becomes 1.2.b3.
        var parts = AnyLetter().Replace(version, ".$0").Split('.');
        return Array.ConvertAll(parts, static part => int.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : part[0]);
    }

    public static int CompareVersionSplits(int[] a, int[] b) => Math.Sign(a.AsSpan().SequenceCompareTo(b));

    /// <param name="include">Whether the minimum itself is high enough.</param>
    public static bool IsVersionAboveMinVersion(string version, string minVersion, bool include = true)
    {
        var order = CompareVersions(version, minVersion);
        return order > 0 || include && order == 0;
    }

    /// <param name="include">Whether the maximum itself is low enough.</param>
    public static bool IsVersionBelowMaxVersion(string version, string maxVersion, bool include = true)
    {
        var order = CompareVersions(version, maxVersion);
        return order < 0 || include && order == 0;
    }

    /// <summary>Returns a negative number if the first version is lower, 0 if they are equal, and a positive one if it is higher.</summary>
    private static int CompareVersions(string a, string b) => CompareVersionSplits(SplitVersion(a), SplitVersion(b));

    [GeneratedRegex("[a-zA-Z]")]
    private static partial Regex AnyLetter();
}
