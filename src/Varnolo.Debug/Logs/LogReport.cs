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

    private const int MaxCharacters = 39_000;

    /// <summary>Returns the first message of a report. IDs that aren't known yet are omitted.</summary>
    public static string BuildInitialMessage(Stage stage)
    {
        var text = new StringBuilder($"*Debug Logs*\n*Version:* {BuildInfo.GetVersion(stage.Resources)}\n");
        Id("Player ID", GameServices.Find<CharacterManager>()?.Player.PlayerId);
        Id("Session ID", GameServices.Find<IFirebaseInitializer>()?.SessionId);
        Id("User ID", GameServices.Find<IFirebaseAuthInitializer>()?.FirebaseUserId);
        var machine = Machine.Current;
        text.Append($"*Device:* {machine.Model}\n*OS:* {RuntimeInformation.OSDescription}\n*CPU:* {machine.Processor} ({machine.Cores} cores)\n*Memory:* {machine.Memory} MB\n*Resolution:* {stage.View.PixelWidth}x{stage.View.PixelHeight}\n");
        if (GameServices.Find<DeviceService>() is { } devices) text.Append($"*Optimization Level:* {devices.CaptureDeviceSnapshot().RestrictionLevel}\n");
        return text.Append($"*Time:* {DateTime.Now:yyyy-MM-dd HH:mm:ss}\n").ToString();

        void Id(string name, string? id)
        {
            if (!string.IsNullOrEmpty(id)) text.Append($"*{name}:* `{id}`\n");
        }
    }

    /// <summary>Returns the newest entries that fit into a message, oldest first.</summary>
    public static string BuildLogMessage(IReadOnlyList<LogItem> items, Predicate<LogItem> isListed)
    {
        LogItem[] listed = [.. items.Where(item => isListed(item))];
        var entries = new List<string>();
        var length = 0;
        foreach (var entry in listed.Reverse().Take(MaxEntries).Select(Format))
        {
            if ((length += entry.Length) > MaxCharacters) break;
            entries.Insert(0, entry);
        }
        var isCut = entries.Count < listed.Length || entries.Count == MaxEntries;
        return (isCut ? $"_Showing last {entries.Count} of {items.Count} total messages_\n\n" : "") + string.Concat(entries)
            + $"*Log Summary:* {Count(LogType.Log)} logs, {Count(LogType.Warning)} warnings, {Count(LogType.Error) + Count(LogType.Exception)} errors\n---\n";

        int Count(LogType type) => items.Count(item => item.Type == type);
    }

    private static string Format(LogItem item)
    {
        var (title, message) = item.Type switch
        {
            LogType.Log => (":small_blue_diamond: [Log]", item.Message),
            LogType.Warning => (":warning: [Warning]", item.Message.Split('\n')[0]),
            _ => ($":x: *[{item.Type}]*", item.Message),
        };
        return $"{title}\n```{message.TrimEnd()}```\n";
    }
}
