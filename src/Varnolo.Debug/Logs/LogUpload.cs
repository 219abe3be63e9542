/*
 * Saves a header text and the log history as two files, then posts the same two texts to Slack if
 * a token and a channel were found. Send drives the whole run: it builds both texts, writes the
 * files first so that a local copy exists before the network is used, and then awaits Post. Status
 * carries progress and result, while IsRunning turns away a second call until the first has
 * finished. The chat is connected at construction, so later changes to the settings need a new
 * instance.
 */
using Stagix;
using Varnolo.Debug.Essentials;

namespace Varnolo.Debug.Logs;

/// <summary>Saves the log to the outbox folder and, if configured, posts it to the team's chat.</summary>
internal sealed class LogUpload(Stage stage)
{
    // The names of the settings. Their values come from the environment or the file .env in the data folder, and are never part of a build.
    private const string TokenName = "SLACK_BOT_TOKEN", ChannelName = "SLACK_CHANNEL_ID";

    private static readonly TimeSpan StatusDuration = TimeSpan.FromSeconds(5);

    private readonly SlackIntegration? _chat = Connect(stage.DataFolder);

    public bool IsRunning { get; private set; }

    public string Status { get; private set; } = "";

    public bool HasChat => _chat != null;

    /// <summary>
    /// Callers can't await this, so a failure is logged and put in Status instead of being thrown
    /// to them.
    /// </summary>
    public async void Send(IReadOnlyList<LogItem> items, Predicate<LogItem> isListed)
    {
        if (IsRunning) return;
        IsRunning = true;
        try
        {
            var header = LogReport.BuildInitialMessage(stage);
            var history = LogReport.BuildLogMessage(items, isListed);
            Status = SaveFiles(header, history);
            if (_chat != null) Status = await Post(_chat, header, history);
        }
        catch (Exception failure)
        {
            Log.Warning($"[LogUpload] The log could not be sent: {failure}");
            Status = $"Error: {failure.Message}";
        }
        IsRunning = false;
        // An error stays in Status until the next call, whereas other results disappear after
        // StatusDuration.
        if (Status.StartsWith("Error", StringComparison.Ordinal)) return;
        await Task.Delay(StatusDuration);
        // Another upload may have started during the delay, and its status must not be erased.
        if (!IsRunning) Status = "";
    }

    /// <summary>Returns null if the chat isn't configured.</summary>
    internal static SlackIntegration? Connect(string? dataFolder)
    {
        var envFile = dataFolder == null ? "" : Path.Combine(dataFolder, ".env");
        var values = File.Exists(envFile) ? DotEnvFile.LoadENV(File.ReadAllText(envFile), throwOnInvalidValues: false) : [];
        var token = Find(TokenName);
        var channel = Find(ChannelName);
        return string.IsNullOrEmpty(token) || string.IsNullOrEmpty(channel) ? null : new SlackIntegration(token, channel);

        // The environment wins, and the file is only asked for names that the environment doesn't
        // define.
        string? Find(string name) => Environment.GetEnvironmentVariable(name) ?? values.GetValueOrDefault(name);
    }

    private string SaveFiles(string header, string history)
    {
        if (stage.DataFolder == null) return "Logs weren't saved: the game has no data folder";
        var folder = Directory.CreateDirectory(Path.Combine(stage.DataFolder, "outbox")).FullName;
        // Both files share one time stamp, so that they can be recognized as a pair.
        var name = $"{DateTime.Now:yyyyMMdd-HHmmss}";
        File.WriteAllText(Path.Combine(folder, $"{name}-about.txt"), header);
        File.WriteAllText(Path.Combine(folder, $"{name}-log.txt"), history);
        return $"✓ Logs saved in {folder}";
    }

    private async Task<string> Post(SlackIntegration chat, string header, string history)
    {
        Status = "Connecting to Slack...";
        var first = await chat.SendMessage(header);
        if (!first.Ok) return $"Error: {first.Error}";
        // Without the header's ID, the history couldn't be attached to it as a reply.
        if (string.IsNullOrEmpty(first.Ts)) return "Error: No thread ID received";
        Status = "Sending logs...";
        var second = await chat.ReplyToThread(history, first.Ts);
        return second.Ok ? "✓ Logs sent successfully!" : $"Error: {second.Error}";
    }
}
