/*
 * Displays log.txt from the data folder. The file's size is shown in each frame, but its text is
 * only read when the button is clicked; ReadLines then splits it into _lines, and DrawLines draws
 * the part that is scrolled into view.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Essentials;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Tools;

/// <summary>Shows the program's log file. Only the visible lines are drawn.</summary>
internal sealed class DebugScreenPlayerLogViewer : DebugScreen
{
    private string[] _lines = [];

    public override string GetName() => "Tools/Player Log Viewer";

    /// <summary>Reads a file that is still being written to.</summary>
    public static string ReadAllTextShared(string path)
    {
        // The sharing flags accept that another handle has the file open for writing. Without
        // them, opening it could fail while the log is in use.
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        using var reader = new StreamReader(file);
        return reader.ReadToEnd();
    }

    public override void DrawGUI(int width, int height)
    {
        // Without a data folder the path is empty, and the File.Exists check below ends the
        // drawing.
        var path = Stage.DataFolder == null ? "" : Path.Combine(Stage.DataFolder, "log.txt");
        Gui.Paragraph($"Path: {path}");
        if (!File.Exists(path))
        {
            Gui.Label("File doesn't exist");
            return;
        }
        Gui.Label(StagixUtil.BytesToString(StagixUtil.GetFileSize(path)));
        Gui.Beside();
        if (Gui.Button("Grab Player Log")) ReadLines(path);
        if (_lines.Length > 0) DrawLines();
    }

    private void ReadLines(string path)
    {
        var text = ReadAllTextShared(path);
        // An empty file leaves the lines that were read before.
        if (text.Length == 0) return;
        _lines = text.Split(["\r\n", "\n"], StringSplitOptions.None);
        Log.Info($"lines: {_lines.Length}");
    }

    private void DrawLines()
    {
        ImGui.BeginChild("lines", default, true, ImGuiWindowFlags.HorizontalScrollbar);
        var lineHeight = ImGui.GetTextLineHeightWithSpacing();
        var first = Math.Clamp((int)(ImGui.GetScrollY() / lineHeight), 0, _lines.Length);
        var last = Math.Min(_lines.Length, first + (int)(ImGui.GetWindowHeight() / lineHeight) + 2);
        // Blank space replaces the lines above and below, so the scrollbar behaves as if all of
        // them were drawn. This one is shorter by the spacing that ImGui adds between items.
        Gui.Space(first * lineHeight - ImGui.GetStyle().ItemSpacing.Y);
        for (var i = first; i < last; i++) Gui.Label($"{i}| {_lines[i]}");
        Gui.Space((_lines.Length - last) * lineHeight);
        ImGui.EndChild();
    }
}
