/*
 * Builds the two texts of a log report: an introduction about the player and machine, and a
 * message with the newest listed entries and a summary. Both only read their sources, and sending
 * is left to the caller. The listing filter decides which entries are included, but the totals
 * cover the whole history.
 */
using System.Runtime.InteropServices;
using System.Text;
using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Settings;
using Varnolo.Settings.Device;

namespace Varnolo.Debug.Logs;

/// <summary>Formats the log, and information about the player and machine, as chat messages.</summary>
internal static class LogReport
{
    public const int MaxEntries = 50;

    /// <summary>
    /// Counts only the formatted entries; the heading and summary come on top.
    /// </summary>
    private const int MaxCharacters = 39_000;

    /// <summary>Returns the first message of a report. IDs that aren't known yet are omitted.</summary>
    public static string BuildInitialMessage(Stage stage)
    {
        var text = new StringBuilder("*Debug Logs*\n");
        Add("Version", BuildInfo.GetVersion(stage.Resources));
        AddId("Player ID", GameServices.Find<CharacterManager>()?.Player.PlayerId);
        AddId("Session ID", GameServices.Find<IFirebaseInitializer>()?.SessionId);
        AddId("User ID", GameServices.Find<IFirebaseAuthInitializer>()?.FirebaseUserId);
        var machine = Machine.Current;
        Add("Device", machine.Model);
        Add("OS", RuntimeInformation.OSDescription);
        Add("CPU", $"{machine.Processor} ({machine.Cores} cores)");
        Add("Memory", $"{machine.Memory} MB");
        Add("Resolution", $"{stage.View.PixelWidth}x{stage.View.PixelHeight}");
        var devices = GameServices.Find<DeviceService>();
        if (devices != null) Add("Optimization Level", $"{devices.CaptureDeviceSnapshot().RestrictionLevel}");
        Add("Time", $"{DateTime.Now:yyyy-MM-dd HH:mm:ss}");
        return text.ToString();

        // Writes the line even for a null value, which then stays blank. AddId is the variant that
        // omits it.
        void Add(string name, string? value) => text.Append($"*{name}:* {value}\n");

        void AddId(string name, string? id)
        {
            if (!string.IsNullOrEmpty(id)) Add(name, $"`{id}`");
        }
    }

    /// <summary>Returns the newest listed entries that fit into a message, oldest first, and the number of all entries in the history.</summary>
    public static string BuildLogMessage(IReadOnlyList<LogItem> history, Predicate<LogItem> isListed)
    {
        LogItem[] listed = [.. history.Where(item => isListed(item))];
        var entries = new List<string>();
        var length = 0;
        // Walks from newest to oldest, so that the limits drop the oldest entries. Inserting at
        // the front restores the order.
        foreach (var entry in listed.Reverse().Take(MaxEntries).Select(Format))
        {
            length += entry.Length;
            // Stops before adding the entry that exceeds the limit: after 38,000 characters, an
            // entry of 1,500 is left out, along with all older ones.
            if (length > MaxCharacters) break;
            entries.Insert(0, entry);
        }
        // Entries hidden by the filter don't count as dropped: if 10 of 30 are listed and all fit,
        // there is no heading.
        var isFull = entries.Count == MaxEntries || entries.Count < listed.Length;
        var heading = isFull ? $"_Showing last {entries.Count} of {history.Count} total messages_\n\n" : "";
        var errors = Count(LogType.Error) + Count(LogType.Exception);
        var summary = $"*Log Summary:* {Count(LogType.Log)} logs, {Count(LogType.Warning)} warnings, {errors} errors\n---\n";
        return $"{heading}{string.Concat(entries)}{summary}";

        int Count(LogType type) => history.Count(item => item.Type == type);
    }

    private static string Format(LogItem item)
    {
        // Warnings are cut to their first line, while other types keep the whole message.
        var (title, message) = item.Type switch
        {
            LogType.Log => (":small_blue_diamond: [Log]", item.Message),
            LogType.Warning => (":warning: [Warning]", item.Message.Split('\n')[0]),
            _ => ($":x: *[{item.Type}]*", item.Message),
        };
        // Trailing line breaks are removed so that the closing fence directly follows the text.
        return $"{title}\n```{message.TrimEnd()}```\n";
    }
}
