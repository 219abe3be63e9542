using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Core.Utilities;

internal static class StringExt
{
    /// <summary>The first characters of a longer text; a shorter one stays as it is.</summary>
    [return: NotNullIfNotNull(nameof(value))]
    public static string? Truncate(this string? value, int maxLength) =>
        string.IsNullOrEmpty(value) || maxLength >= value.Length ? value : value[..maxLength];
}
