/*
 * Starts a program, collects its standard output as numbered lines and lets the user stop it. Run
 * starts the process and keeps it in _process, whose presence decides whether DrawGUI offers Run
 * or Close. Output arrives on other threads through Add, so _output and _lines are only touched
 * under _lock. Update notices the end of the process, and End releases it, whether it finished,
 * was closed or the screen is destroyed.
 */
using System.ComponentModel;
using System.Diagnostics;
using ImGuiNET;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Tools;

/// <summary>Runs a program without a shell and shows its output.</summary>
internal sealed class DebugScreenCmd : DebugScreen
{
    private const int MaxCharacters = 200_000;

    private readonly Lock _lock = new();
    private string _command = OperatingSystem.IsWindows() ? "cmd" : "ping";
    private string _params = OperatingSystem.IsWindows() ? "/c ping localhost" : "-c 4 localhost";
    private Process? _process;
    private Task? _exit;
    /// <summary>
    /// Null until the first run, which keeps the output area hidden. Run resets it to an empty
    /// string.
    /// </summary>
    private string? _output;
    private int _lines;

    internal string? Output
    {
        get { lock (_lock) return _output; }
    }

    public override string GetName() => "Tool/Cmd";

    public override void DrawGUI(int width, int height)
    {
        Gui.Field("Command", ref _command, 300, nameWidth: 90);
        Gui.Field("Params", ref _params, 300, nameWidth: 90);
        if (_process != null)
        {
            if (Gui.Button("Close")) End();
        }
        else if (Gui.Button("Run")) Run(_command, _params);
        lock (_lock)
        {
            if (_output == null) return;
            Gui.Label($"Lines: {_lines}");
            ImGui.BeginChild("output", default, true);
            Gui.Paragraph(_output);
            ImGui.EndChild();
        }
    }

    protected override void Update()
    {
        if (_exit is { IsCompleted: true }) End();
    }

    protected override void OnDestroy()
    {
        End();
        base.OnDestroy();
    }

    internal void Run(string command, string arguments)
    {
        lock (_lock)
        {
            _output = "";
            _lines = 0;
        }
        var start = new ProcessStartInfo(command, arguments) { UseShellExecute = false, CreateNoWindow = true, RedirectStandardOutput = true };
        var process = new Process { StartInfo = start };
        // The handler gets null at the end of the output, which Add ignores along with blank
        // lines.
        process.OutputDataReceived += (_, line) => Add(line.Data);
        try
        {
            process.Start();
            process.BeginOutputReadLine();
            _process = process;
            // Unlike HasExited, this also waits for the end of the output.
            _exit = process.WaitForExitAsync();
        }
        catch (Exception failure) when (failure is Win32Exception or InvalidOperationException)
        {
            // _process is still null if the start failed, so DrawGUI keeps offering Run, and the
            // message appears as the first output line.
            process.Dispose();
            Add(failure.Message);
            Log.Warning($"[DebugScreenCmd] '{command}' could not be started: {failure.Message}");
        }
    }

    private void Add(string? line)
    {
        if (string.IsNullOrEmpty(line)) return;
        lock (_lock)
        {
            _lines++;
            _output += $"[{_lines}] - {line}{Environment.NewLine}";
            // Discard the oldest output.
            if (_output.Length > MaxCharacters) _output = _output[^(MaxCharacters / 2)..];
        }
    }

    private void End()
    {
        // Makes repeated calls harmless, for example when the screen is destroyed after the
        // process was already released.
        if (_process is not { } process) return;
        _process = null;
        _exit = null;
        if (!process.HasExited) process.Kill(entireProcessTree: true);
        process.Dispose();
    }
}
