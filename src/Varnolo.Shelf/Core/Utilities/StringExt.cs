using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Core.Utilities;

internal static class StringExt
{
    /// <summary>Shortens text that is longer than the maximum length, and returns any other text unchanged.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? Truncate(this string? value, int maxLength) =>
        string.IsNullOrEmpty(value) || maxLength >= value.Length ? value : value[..maxLength];
}
