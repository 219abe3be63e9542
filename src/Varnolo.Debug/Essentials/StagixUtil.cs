using System.Globalization;
using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Essentials;

/// <summary>Formats file sizes for display, and has a few other helpers for tools.</summary>
internal static class StagixUtil
{
    private static readonly string[] Units = ["B", "KB", "MB", "GB", "TB", "PB", "EB"];

    public static void ErrorIfNull(Stageobject? thing)
    {
        if (thing is not { IsDestroyed: false }) Log.Error("Null object");
    }

    /// <summary>Returns the file's size in bytes, or 0 if the file doesn't exist.</summary>
    public static long GetFileSize(string filePath)
    {
        var file = new FileInfo(filePath);
        return file.Exists ? file.Length : 0;
    }

    /// <summary>Formats a number of bytes for lists, where space is short: "1.5KB" or "-2KB".</summary>
    public static string BytesToString(long byteCount)
    {
        if (byteCount == 0) return $"0{Units[0]}";
        var size = Math.Abs((double)byteCount);
        var unit = (int)Math.Floor(Math.Log(size, 1024));
        var rounded = Math.Round(size / Math.Pow(1024, unit), 1);
        return string.Create(CultureInfo.InvariantCulture, $"{Math.Sign(byteCount) * rounded}{Units[unit]}");
    }

    /// <summary>
    /// Formats a number of bytes for displays that show the number and its unit separately, such as "1.50" and "KB". Whole numbers have no decimals.
    /// </summary>
    public static void GetNiceStorageValue(ulong bytes, out string textValue, out string unitsSuffix)
    {
        const int terabytes = 4;
        var size = (double)bytes;
        var unit = 0;
        while (size >= 1024 && unit < terabytes)
        {
            size /= 1024;
            unit++;
        }
        textValue = size.ToString("F2", CultureInfo.InvariantCulture);
        if (textValue.EndsWith(".00", StringComparison.Ordinal)) textValue = size.ToString("F0", CultureInfo.InvariantCulture);
        unitsSuffix = unit == 0 ? "bytes" : Units[unit];
    }

    public static SKImage ResizeTexture(SKImage image, int targetWidth, int targetHeight)
    {
        using var surface = SKSurface.Create(new SKImageInfo(targetWidth, targetHeight));
        surface.Canvas.DrawImage(image, new SKRect(0, 0, targetWidth, targetHeight), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }
}
