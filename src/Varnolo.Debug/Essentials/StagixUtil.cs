using System.Globalization;

namespace Varnolo.Debug.Essentials;

/// <summary>Reads and formats file sizes.</summary>
internal static class StagixUtil
{
    private static readonly string[] Units = ["B", "KB", "MB", "GB", "TB", "PB", "EB"];

    /// <summary>Returns the file's size in bytes, or 0 if the file doesn't exist.</summary>
    public static long GetFileSize(string filePath)
    {
        var file = new FileInfo(filePath);
        return file.Exists ? file.Length : 0;
    }

    /// <summary>Formats a number of bytes, for example as "1.5KB" or "-2KB".</summary>
    public static string BytesToString(long byteCount)
    {
        if (byteCount == 0) return $"0{Units[0]}";
        var size = Math.Abs((double)byteCount);
        var unit = (int)Math.Floor(Math.Log(size, 1024));
        var sizeInUnit = Math.Round(size / Math.Pow(1024, unit), 1);
        return string.Create(CultureInfo.InvariantCulture, $"{Math.Sign(byteCount) * sizeInUnit}{Units[unit]}");
    }
}
