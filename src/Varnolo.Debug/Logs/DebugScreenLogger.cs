/*
 * Collects log entries from the global logger and draws those whose type is switched on. Awake and
 * OnEnable both try to connect; once connected, the logger's event feeds HandleOnAddToHistory,
 * which stores the entry, trims the list and may ask the manager to focus this screen. DrawGUI and
 * LogUpload both use the stored list with the IsListed filter. OnDestroy disconnects again.
 */
using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Logs;

/// <param name="Index">The entry's sequence number on the screen.</param>
internal sealed record LogItem(int Index, string Message, LogType Type);

/// <summary>Shows the log, newest entry last. Errors open it over the game, but only once for each distinct message.</summary>
internal sealed class DebugScreenLogger : DebugScreen
{
    public const int MaxMessagesPerType = 64;

    private const uint BrightRowColor = 0x14FFFFFF;

    private readonly List<LogItem> _items = new(256);
    /// <summary>
    /// Clearing the list doesn't clear this set, so an error that has already opened the screen
    /// doesn't open it again afterwards.
    /// </summary>
    private readonly HashSet<string> _seenErrors = [];
    private Logger? _logger;
    private LogUpload _upload = null!;
    /// <summary>
    /// Only ever increases, even when entries are trimmed or cleared, so an entry's Index isn't its
    /// position in the list.
    /// </summary>
    private int _messageCounter;
    private bool _showMessages = true, _showWarnings = true, _showErrors = true, _followEnd;

    /// <summary>Raised when a log screen has connected to the logger.</summary>
    public static event Action<DebugScreenLogger>? OnDebugScreenAttached;

    public bool IsAttached => _logger != null;

    public bool ForceOpenOnError { get; set; } = true;

    internal IReadOnlyList<LogItem> Items => _items;

    public override string GetName() => "Info/Logger";

    public override void DrawGUI(int width, int height)
    {
        if (_logger == null) return;
        if (Gui.Button(_upload.IsRunning ? "Sending..." : "Send Logs to Slack", isEnabled: !_upload.IsRunning, id: "send")) _upload.Send(_items, IsListed);
        Gui.Beside();
        Gui.Label(DescribeUpload());
        Gui.Toggle($"Messages ({_logger.NumMessages})", ref _showMessages, "messages");
        ImGui.SameLine();
        Gui.Toggle($"Warnings ({_logger.NumWarnings})", ref _showWarnings, "warnings");
        ImGui.SameLine();
        Gui.Toggle($"Errors ({_logger.NumErrors})", ref _showErrors, "errors");
        ImGui.SameLine();
        Gui.Toggle("Follow End", ref _followEnd);
        ImGui.SameLine();
        // Empties only this screen's list. The counts in the toggles come from the logger and stay
        // as they are.
        if (Gui.Button("Clear")) _items.Clear();

        ImGui.BeginChild("lines");
        var isDark = true;
        // The shading alternates over the listed rows and not by Index, so hidden entries don't
        // disturb the pattern.
        foreach (var item in _items.Where(IsListed))
        {
            DrawRow(item, isDark);
            isDark = !isDark;
        }
        // Runs after the last row and before EndChild, so that it scrolls the child window to the
        // end of the rows.
        if (_followEnd) ImGui.SetScrollHereY(1);
        ImGui.EndChild();
    }

    protected override void Awake()
    {
        base.Awake();
        _upload = new(Stage);
        ConnectToLogger();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Tries again in case no logger existed in Awake. If one was found there, the call does
        // nothing.
        ConnectToLogger();
    }

    protected override void OnDestroy()
    {
        // Without this, the logger would keep a reference to the destroyed screen and go on
        // calling it.
        _logger?.OnAddToHistory -= HandleOnAddToHistory;
        _logger = null;
        base.OnDestroy();
    }

    internal bool IsListed(LogItem item) => item.Type switch
    {
        LogType.Log => _showMessages,
        LogType.Warning => _showWarnings,
        LogType.Error or LogType.Exception => _showErrors,
        _ => false,
    };

    private string DescribeUpload()
    {
        if (_upload.Status != "") return _upload.Status;
        return _upload.HasChat ? "Status: Slack ready" : "Status: Slack not initialized; logs go into the outbox";
    }

    private static void DrawRow(LogItem item, bool isDark)
    {
        Vector4? color = item.Type switch
        {
            LogType.Log => null,
            LogType.Warning => Gui.Yellow,
            _ => Gui.Red,
        };
        // Puts an entry on one line: "a\nb" becomes "a>>b". Trimming first avoids a trailing ">>".
        var text = item.Message.Trim().ReplaceLineEndings(">>");
        var place = ImGui.GetCursorScreenPos();
        var width = ImGui.GetContentRegionAvail().X;
        var size = new Vector2(width, ImGui.CalcTextSize(text, width).Y + 4);
        // Must be drawn before the text, which would otherwise lie under the rectangle.
        if (!isDark) ImGui.GetWindowDrawList().AddRectFilled(place, place + size, BrightRowColor);
        Gui.Paragraph(text, color);
    }

    private void ConnectToLogger()
    {
        // The IsAttached check prevents a second subscription, which would store each entry twice.
        if (IsAttached || Logger.GLogger is not { IsDestroyed: false } logger) return;
        _logger = logger;
        logger.OnAddToHistory += HandleOnAddToHistory;
        // Raised only after subscribing, so that errors logged by a handler, as in
        // InitialisationExceptionsLogger, reach this screen.
        OnDebugScreenAttached?.Invoke(this);
    }

    private void HandleOnAddToHistory(string message, LogType type)
    {
        _items.Add(new LogItem(_messageCounter, message, type));
        _messageCounter++;
        // Each call adds one entry, so removing the oldest of the same type is enough: the 65th
        // warning pushes out the first and leaves other types alone.
        if (_items.Count(item => item.Type == type) > MaxMessagesPerType) _items.RemoveAt(_items.FindIndex(item => item.Type == type));

        var isError = type is LogType.Error or LogType.Assert or LogType.Exception;
        if (!isError || !ForceOpenOnError || Visits.AutomatedTestManager.IsBusy || Node.Get<SimpleSoaker>() != null) return;
        // Compare only the text after the time, because the time differs for every entry.
        var text = message[(message.IndexOf('\t') + 1)..];
        // A message without a tab is compared whole, since IndexOf gives -1 and the text then
        // starts at 0. Errors that returned above aren't remembered and can still open the screen
        // later.
        var isNew = _seenErrors.Add(text);
        if (isNew) Manager?.RequestFocus(this);
    }
}
