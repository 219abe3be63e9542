/*
 * Shows a window with the callable methods on one side and the captured log on the other. Opening
 * the list makes FindMethods take a snapshot of the components' methods; Draw then shows a button
 * and argument boxes for each, and Call converts the typed text and invokes the method. Results
 * and failures go to the log, and come back through Write into the text beside the buttons. That
 * text is read and changed only under the lock.
 */
using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Qa;

/// <summary>Lists the methods that testers can call on the components on the stage, beside everything that is logged while the list is open.</summary>
internal sealed class MethodList(ManualTestManager manager) : ILogSink
{
    private const int MaxLogCharacters = 100_000;

    /// <summary>The arguments that the tester has entered. Methods with the same name share them.</summary>
    private readonly Dictionary<string, string[]> _arguments = [];
    private readonly Lock _lock = new();
    private string _log = "";

    public bool IsOpen
    {
        get;
        set
        {
            // Set before the search, because Write ignores messages while the list is closed and
            // would drop the one that FindMethods logs.
            field = value;
            if (IsOpen && manager.IsOnNode) FindMethods();
        }
    }

    public List<ProbexMethod> Methods { get; } = [];

    /// <summary>Newest first.</summary>
    public string LoggedText
    {
        get { lock (_lock) return _log; }
    }

    public void FindMethods()
    {
        Log.Info("Finding Probexables");
        Methods.Clear();
        var stage = manager.Stage;
        // Must come before the walk over the stage, so that the scripts it attaches are found too.
        QaScriptAttacher.AttachScripts(stage);
        foreach (var component in stage.Scenes.Roots.SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false)))
            Methods.AddRange(MarkedMembers.MethodsOf(component));
    }

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        if (!IsOpen) return;
        // The exception is checked first, so a message that has one is shown as an exception
        // whatever its level.
        var kind = level switch
        {
            _ when exception != null => "Exception",
            LogLevel.Info => "Log",
            LogLevel.Warning => "Warning",
            _ => "Error",
        };
        lock (_lock)
        {
            _log = $"{kind}:   {message}\n\n{_log}";
            // The oldest entries are at the end.
            if (_log.Length > MaxLogCharacters) _log = _log[..MaxLogCharacters];
        }
    }

    public void Draw(Vector2 screen, GuiHost host)
    {
        ImGui.SetNextWindowPos(new(0, 72));
        ImGui.SetNextWindowSize(new(screen.X, screen.Y / 2));
        ImGui.Begin("Methods", ImGuiWindowFlags.NoCollapse | ImGuiWindowFlags.NoSavedSettings);
        host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        // Half of the window, but at most 360 wide: a screen of 600 gives 300, and one of 1000
        // gives 360.
        ImGui.BeginChild("list", new(Math.Min(360, screen.X / 2), 0));
        for (var i = 0; i < Methods.Count; i++)
        {
            // ImGui tells controls apart by their labels, and several components can offer a
            // method with the same name.
            ImGui.PushID(i);
            DrawMethod(Methods[i]);
            ImGui.PopID();
        }
        ImGui.EndChild();
        Gui.Beside();
        ImGui.BeginChild("log");
        if (Gui.Button("Clear")) lock (_lock) _log = "";
        Gui.Paragraph(LoggedText);
        ImGui.EndChild();
        ImGui.End();
    }

    private void DrawMethod(ProbexMethod method)
    {
        var parameters = method.Method.GetParameters();
        // The length check keeps typed[i] in range when methods share a name but not their number
        // of parameters. The array itself is stored, so edits made through ref last until the next
        // frame.
        if (!_arguments.TryGetValue(method.Name, out var typed) || typed.Length != parameters.Length)
        {
            typed = [.. parameters.Select(static _ => "")];
            _arguments[method.Name] = typed;
        }
        // A parameter of another type gets no box; its text stays empty and ReadArgument passes
        // the type's default value.
        for (var i = 0; i < parameters.Length; i++)
            if (MarkedMembers.CanRead(parameters[i].ParameterType)) Gui.Field(parameters[i].Name!, ref typed[i], 80);
        if (Gui.Button(method.Name)) Call(method, typed);
    }

    private static void Call(ProbexMethod method, string[] typed)
    {
        try
        {
            object?[] arguments = [.. method.Method.GetParameters().Select((info, i) => MarkedMembers.ReadArgument(info.ParameterType, typed[i]))];
            var result = method.Method.Invoke(method.Component, arguments);
            if (method.Method.ReturnType != typeof(void)) Log.Info($"Probex call returned: {result}");
        }
        catch (Exception failure)
        {
            // Invoke wraps what the method throws in another exception, so the inner one is logged
            // if there is one.
            Log.Exception(failure.InnerException ?? failure, $"[MethodList] {method.Name} failed");
        }
    }
}
