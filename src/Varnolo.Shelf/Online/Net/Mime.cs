using System.Collections.Frozen;

namespace Varnolo.Online.Net;

/// <summary>Finds the MIME type for a file extension.</summary>
internal static class Mime
{
    private const string Default = "application/octet-stream";

    private static readonly FrozenDictionary<string, string> TypesByExtension = ReadTable().ToFrozenDictionary();

    /// <param name="extension">With or without the dot, in upper or lower case.</param>
    public static string GetMimeType(string extension)
    {
        ArgumentNullException.ThrowIfNull(extension);
        if (extension.StartsWith('.')) extension = extension[1..];
        return TypesByExtension.GetValueOrDefault(extension.ToLowerInvariant(), Default);
    }

    private static Dictionary<string, string> ReadTable()
    {
        var typesByExtension = new Dictionary<string, string>();
        foreach (var line in MimeTable.Text.Split('\n'))
        {
            // For example "image/jpeg: jpe jpeg jpg".
            var parts = line.TrimEnd('\r').Split(": ");
            var type = parts[0];
            foreach (var extension in parts[1].Split(' ')) typesByExtension.Add(extension, type);
        }
        return typesByExtension;
    }
}
