using System.Collections.Frozen;

namespace Varnolo.Online.Net;

/// <summary>Finds the MIME type for a file extension.</summary>
internal static class Mime
{
    private const string Default = "application/octet-stream";

    private static readonly FrozenDictionary<string, string> Types = MimeTable.Text.Split('\n')
        .Select(static line => line.TrimEnd('\r').Split(": "))
        .SelectMany(static line => line[1].Split(' '), static (line, extension) => (extension, Type: line[0]))
        .ToFrozenDictionary(static row => row.extension, static row => row.Type);

    /// <param name="extension">With or without the dot, in upper or lower case.</param>
    public static string GetMimeType(string extension)
    {
        ArgumentNullException.ThrowIfNull(extension);
        return Types.GetValueOrDefault((extension.StartsWith('.') ? extension[1..] : extension).ToLowerInvariant(), Default);
    }
}
