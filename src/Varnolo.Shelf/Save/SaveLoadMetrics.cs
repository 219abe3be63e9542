using System.Diagnostics;
using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using Varnolo.Online.Cloud;

namespace Varnolo.Save;

/// <summary>Measures saves for whoever looks into them: times, sizes and how many there were. Nothing calls it in play.</summary>
internal static class SaveLoadMetrics
{
    private const float Kilobyte = 1024;

    private static readonly Dictionary<string, long> Timers = [];
    private static readonly List<string> Entries = [];
    private static int _saveCount;

    /// <summary>What was measured, as quoted fields: time, operation, milliseconds, bytes, message.</summary>
    public static IReadOnlyList<string> LogMessages => Entries;

    public static void StartTimer(string operation) => Timers[operation] = Stopwatch.GetTimestamp();

    public static void StopAndLogTimer(string operation)
    {
        if (!Timers.Remove(operation, out var start))
        {
            Log.Warning($"[SaveLoadMetrics] Timer for operation '{operation}' not found.");
            return;
        }
        var time = Stopwatch.GetElapsedTime(start);
        var milliseconds = ((long)time.TotalMilliseconds).ToString(CultureInfo.InvariantCulture);
        Log.Info($"[SaveLoadMetrics] {operation} took {milliseconds} ms");
        AddLogEntry(operation, "Timer stopped", milliseconds);
    }

    public static void LogSaveFileSize(string filePath) => LogSize("Local FileSize", "File size", new FileInfo(filePath).Length);

    public static void LogSaveFirestoreUpDataSize(IReadOnlyDictionary<string, object?> data) => LogSize("UploadTraffic", "Upload size", GetSize(data));

    public static void LogSaveFirestoreDownDataSize(CloudDocument document) => LogSize("DownloadTraffic", "Download size", GetSize(document.Fields));

    public static void IncrementSaveCount()
    {
        Log.Info($"[SaveLoadMetrics] Save operation count: {++_saveCount}");
        AddLogEntry("SaveCount", $"Save operation count: {_saveCount}");
    }

    private static int GetSize(object? data) => Encoding.UTF8.GetByteCount(JsonConvert.SerializeObject(data));

    private static void LogSize(string operation, string name, long bytes)
    {
        var message = $"{name}: {bytes / Kilobyte} KB";
        Log.Info($"[SaveLoadMetrics] {message}");
        AddLogEntry(operation, message, fileSize: bytes.ToString(CultureInfo.InvariantCulture));
    }

    private static void AddLogEntry(string operation, string message, string elapsedTime = "", string fileSize = "") =>
        Entries.Add($"'{DateTime.Now:yyyy-MM-dd HH:mm:ss}','{operation}','{elapsedTime}','{fileSize}','{message}'");
}
