/*
 * Collects measurements of saves in static memory, as quoted table lines, and writes the same
 * figures to the log. StartTimer and StopAndLogTimer form a pair under one operation name, while
 * the size methods and the save counter need no preparation. Each measurement ends in AddLogEntry,
 * and its line stays until the process ends.
 */
using System.Diagnostics;
using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using Varnolo.Online.Cloud;

namespace Varnolo.Save;

/// <summary>Measures the duration, size and number of saves, for debugging. The game itself doesn't use it.</summary>
internal static class SaveLoadMetrics
{
    /// <summary>
    /// A float, so that the division in LogSize keeps fractions: 1536 bytes give 1.5 KB.
    /// </summary>
    private const float Kilobyte = 1024;

    private static readonly Dictionary<string, (long Start, TimeSpan CpuTime)> Timers = [];
    private static readonly List<string> Entries = [];
    private static int _saveCount;

    // The columns are the time, the operation, its duration, the size in bytes, and a message. A save that took 15 milliseconds, and used the processor for
    // 0.01 seconds, adds two lines:
    // '2026-03-01 10:00:00','Save','15','','Timer stopped'
    // '2026-03-01 10:00:00','Save','0.01','','CPU Time used'

    /// <summary>The measurements, as lines of a table.</summary>
    public static IReadOnlyList<string> LogMessages => Entries;

    /// <summary>
    /// Starting an operation again before it is stopped replaces its start values, so only the
    /// latest start counts.
    /// </summary>
    public static void StartTimer(string operation) => Timers[operation] = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);

    public static void StopAndLogTimer(string operation)
    {
        // Takes the timer out while reading it, so a second stop without a new start ends in the
        // warning.
        if (!Timers.Remove(operation, out var timer))
        {
            Log.Warning($"[SaveLoadMetrics] Timer for operation '{operation}' not found.");
            return;
        }
        var elapsedTime = Stopwatch.GetElapsedTime(timer.Start);
        // Counts the processor time of the whole process, on all threads, so it includes unrelated
        // work and can exceed the elapsed time.
        var cpuTime = Environment.CpuUsage.TotalTime - timer.CpuTime;
        // The cast cuts off the fraction: 15.9 milliseconds become 15.
        var milliseconds = ((long)elapsedTime.TotalMilliseconds).ToString(CultureInfo.InvariantCulture);
        var cpuSeconds = cpuTime.TotalSeconds.ToString(CultureInfo.InvariantCulture);
        Log.Info($"[SaveLoadMetrics] {operation} took {milliseconds} ms");
        Log.Info($"[SaveLoadMetrics] {operation} CPU Time used: {cpuSeconds} seconds");
        AddLogEntry(operation, "Timer stopped", duration: milliseconds);
        AddLogEntry(operation, "CPU Time used", duration: cpuSeconds);
    }

    /// <summary>
    /// The file must exist, because FileInfo.Length throws otherwise.
    /// </summary>
    public static void LogSaveFileSize(string filePath) =>
        LogSize(operation: "Local FileSize", logLabel: "Save file size", entryLabel: "File size", new FileInfo(filePath).Length);

    public static void LogSaveFirestoreUpDataSize(IReadOnlyDictionary<string, object?> data) =>
        LogSize(operation: "UploadTraffic", logLabel: "Upload traffic size", entryLabel: "Upload size", GetSize(data));

    public static void LogSaveFirestoreDownDataSize(CloudDocument document) =>
        LogSize(operation: "DownloadTraffic", logLabel: "Download traffic size", entryLabel: "Download size", GetSize(document.Fields));

    public static void IncrementSaveCount()
    {
        _saveCount++;
        Log.Info($"[SaveLoadMetrics] Save operation count: {_saveCount}");
        AddLogEntry("SaveCount", $"Save operation count: {_saveCount}");
    }

    /// <summary>
    /// Measures the data as JSON in UTF-8, which need not equal the bytes sent. Null becomes the
    /// text "null" and counts as 4.
    /// </summary>
    private static int GetSize(object? data) => Encoding.UTF8.GetByteCount(JsonConvert.SerializeObject(data));

    private static void LogSize(string operation, string logLabel, string entryLabel, long bytes)
    {
        var size = FormattableString.Invariant($"{bytes / Kilobyte} KB");
        Log.Info($"[SaveLoadMetrics] {logLabel}: {size}");
        AddLogEntry(operation, $"{entryLabel}: {size}", fileSize: bytes.ToString(CultureInfo.InvariantCulture));
    }

    private static void AddLogEntry(string operation, string message, string duration = "", string fileSize = "") =>
        Entries.Add($"'{DateTime.Now:yyyy-MM-dd HH:mm:ss}','{operation}','{duration}','{fileSize}','{message}'");
}
