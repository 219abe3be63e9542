/*
 * Listens to the log while enabled, and on an error stops the clock and covers the window with the
 * message. The message is the state that everything depends on: HandleLog sets it, the window is
 * open only while it is set, and OnDisable clears it. A later error replaces the text.
 */
using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Diagnostics;

/// <summary>Stops the game at the first error and covers it with the error message.</summary>
internal sealed class HardFail : Stagelet, IGuiWindow
{
    private string? _error;

    bool IGuiWindow.IsOpen => _error != null && IsRunning;
    bool IGuiWindow.KeepsInput => false;

    public void Pause() => Stage.Clock.Scale = 0;

    protected override void Awake() => Own(Node.Get<GuiHost>()!.Add(this));

    protected override void OnEnable()
    {
        Logger.GLogger?.OnAddToHistory += HandleLog;
        LetLogOpen(false);
    }

    protected override void OnDisable()
    {
        Logger.GLogger?.OnAddToHistory -= HandleLog;
        // Must run before the message is cleared, since the message tells whether an error stopped
        // the clock. Without one, the clock's scale is left as it is.
        if (_error != null) Stage.Clock.Scale = 1;
        _error = null;
        LetLogOpen(true);
    }

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.PushStyleColor(ImGuiCol.WindowBg, new Vector4(.5f, 0, 0, 1));
        ImGui.SetNextWindowPos(default);
        ImGui.SetNextWindowSize(screen);
        ImGui.Begin("Hard fail", Gui.FixedWindow | ImGuiWindowFlags.NoBringToFrontOnFocus);
        ImGui.SetCursorPosY(screen.Y / 3);
        Gui.Paragraph(_error!);
        ImGui.End();
        // ImGui keeps pushed colours on a stack, so without this the red would spread to windows
        // drawn later.
        ImGui.PopStyleColor();
    }

    void IGuiWindow.OnFailed(Exception failure) => _error = null;

    /// <summary>Sets whether errors open the log screen. They must not do so while this component shows them.</summary>
    private void LetLogOpen(bool isAllowed) => Node.Get<DebugScreenLogger>()?.ForceOpenOnError = isAllowed;

    private void HandleLog(string message, LogType type)
    {
        if (type is not (LogType.Error or LogType.Assert or LogType.Exception)) return;
        _error = $"{type}: {message}";
        Pause();
    }
}
