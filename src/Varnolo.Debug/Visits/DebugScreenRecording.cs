/*
 * Draws the debug page for recorded sessions and turns its buttons into actions. DrawGUI shows the
 * recording controls while AutomatedTestManager has a recorder, and otherwise the form that starts
 * a recording; the session list and the selected session's controls follow in both cases. Starting
 * a recording saves the game and restarts the program with new arguments, whereas playing a
 * session launches the program with replay arguments. The drawing methods share the typed texts,
 * the selection and the last problem through fields.
 */
using ImGuiNET;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Tools;
using Varnolo.Debug.Values;
using Varnolo.Save;

namespace Varnolo.Debug.Visits;

/// <summary>Starts and ends recordings, adds checks to them, and manages the recorded sessions.</summary>
internal sealed partial class DebugScreenRecording : DebugScreen
{
    private const int MaxCharacters = 60;

    /// <summary>
    /// The index of a label is cast to and from Acceleration in DrawSelected, so the enum's values
    /// must run from 0 without gaps. Enum.GetValues sorts by value, which keeps the labels in that
    /// order.
    /// </summary>
    private static readonly string[] Speeds =
        Array.ConvertAll(Enum.GetValues<Acceleration>(), static speed => $"{speed} ×{TestSequenceCollection.AccelerationFactor(speed)}");

    /// <summary>
    /// The start form and the rename field both edit _name, so typing in one changes the other when
    /// both are visible.
    /// </summary>
    private string _name = "", _object = "", _path = "", _problem = "";
    private string? _selectedName;
    /// <summary>
    /// A copy of the session names for drawing. Refresh it after anything that adds, renames or
    /// deletes a session, or the list shows stale entries.
    /// </summary>
    private string[] _names = [];

    [Injected] private partial IGameStateService Saves { get; }

    public override string GetName() => "Tool/Recording";

    private TestSequenceCollection Sessions => new(Path.Combine(Stage.DataFolder ?? Path.GetTempPath(), "visits"));

    protected override void OnEnable()
    {
        base.OnEnable();
        _names = [.. Sessions.Names];
    }

    public override void DrawGUI(int width, int height)
    {
        if (AutomatedTestManager.Instance?.Recorder is { } recorder) DrawRecording(recorder);
        else DrawStart();
        if (_problem != "") Gui.Paragraph(_problem, Gui.Red);
        Gui.Space(10);
        Gui.Bold(_names.Length == 0 ? "No recorded sessions yet" : $"Recorded sessions in {Sessions.Folder}");
        foreach (var name in _names)
            if (Gui.Button(name, id: $"session {name}"))
            {
                // Choosing a session also fills the name field with its name and clears the last
                // problem. The id prefix above keeps a session called "Record" distinct from the
                // button with that label.
                _selectedName = name;
                _name = name;
                _problem = "";
            }
        if (_selectedName != null) Try(() => DrawSelected(_selectedName));
    }

    private void DrawStart()
    {
        Gui.Paragraph("The game saves and restarts before it records. Call the cheats board, clock, answer and template again afterwards.");
        Gui.Field("Name: ", ref _name, 220, MaxCharacters);
        if (Gui.Button("Record")) Record();
    }

    private async void Record()
    {
        // The folder is settled before the await, so edits to the name during the save have no
        // effect.
        var folder = Path.Combine(Sessions.Folder, Sessions.FindFreeName(_name));
        await Saves.SaveImmediate();
        // Drops options of the current run that would conflict with the new --record or be
        // repeated beside it.
        var otherArguments = ProgramRestart.ArgumentsWithout("--record", "--replay", "--cheat", "--for");
        ProgramRestart.Run([.. otherArguments, "--record", folder]);
    }

    private void DrawRecording(SessionRecorder recorder)
    {
        var session = recorder.Session;
        Gui.Bold($"● {session.SequenceName}: {session.Steps.Count} lines", Gui.Red);
        Gui.Label("Add a check of the current state:");
        if (Gui.Button("Text")) Add(TextTestConfirm.OnRecord(Stage));
        Gui.Beside();
        if (Gui.Button("Pages")) Add([PageTestConfirm.OnRecord()]);
        Gui.Beside();
        if (Gui.Button("Board")) Try(() => Add([BoardTestConfirm.OnRecord()]));
        Gui.Beside();
        DrawSelection(recorder);
        Gui.Field("Object: ", ref _object, 300);
        Gui.Field("Path: ", ref _path, 200);
        // Parsing happens inside the action, so a FormatException from a mistyped object appears
        // as the problem text.
        if (Gui.Button("Value Confirmation")) Try(() => Add([ValueTestConfirm.OnRecord(SceneObject.Parse(_object), _path)]));
        Gui.Space(6);
        if (Gui.Button("Stop"))
        {
            AutomatedTestManager.Instance!.StopRecording();
            _names = [.. Sessions.Names];
        }

        void Add(IEnumerable<TestConfirm> confirms)
        {
            // ToArray creates all the checks before the first is recorded, so a failure while
            // creating them leaves none of them in the session.
            foreach (var confirm in confirms.ToArray()) recorder.Record(confirm);
            _problem = "";
        }
    }

    /// <summary>Lets the tester select elements of the game that must be present during a replay, and lists those that they selected last.</summary>
    private void DrawSelection(SessionRecorder recorder)
    {
        if (Gui.Button(recorder.IsSelecting ? "Finish selecting elements" : "UI Element Confirm", id: "elements"))
        {
            // Toggling comes first, so IsSelecting below is the new state and the overlay is
            // hidden only when a selection starts.
            recorder.ToggleSelection();
            // Hide the overlay, because it covers the elements.
            if (recorder.IsSelecting) Manager!.SetVisible(false);
        }
        var elements = recorder.Session.Steps.OfType<UITestConfirm>().LastOrDefault();
        if (elements == null) return;
        var paths = new StringTree();
        paths.AddPaths(elements.Targets);
        Draw(paths);
    }

    private static void Draw(StringTree paths)
    {
        // TreePop may only follow a TreeNodeEx that returned true, so a collapsed node returns
        // here without it. Leaves return true as well and need the pop.
        if (!ImGui.TreeNodeEx(paths.Value, paths.Children.Count == 0 ? ImGuiTreeNodeFlags.Leaf : ImGuiTreeNodeFlags.DefaultOpen)) return;
        foreach (var child in paths.Children) Draw(child);
        ImGui.TreePop();
    }

    private void DrawSelected(string name)
    {
        Gui.Space(10);
        Gui.Field($"{name}: ", ref _name, 220, MaxCharacters);
        Gui.Beside();
        if (Gui.Button("Rename"))
        {
            Sessions.GetTestSequence(name).SetName(_name);
            // Selects the cleaned name instead of the typed text. If SetName throws, this is
            // skipped and the old selection stays.
            Select(TestSequence.Clean(_name));
        }
        var speed = (int)TestSequenceCollection.TestAcceleration;
        if (Gui.Choice("Speed", ref speed, Speeds)) TestSequenceCollection.TestAcceleration = (Acceleration)speed;
        // A replay uses its own copy of the data, so this game can keep running.
        if (Gui.Button("Play")) ProgramRestart.Start("--replay", Path.Combine(Sessions.Folder, name), "--watch", "--time-servers", "off");
        Gui.Beside();
        if (!Gui.Button("Delete")) return;
        Sessions.Delete(name);
        Select(null);
    }

    private void Select(string? name)
    {
        _selectedName = name;
        _names = [.. Sessions.Names];
    }

    /// <summary>
    /// Shows the listed failures as the problem text; other exceptions still propagate. A success
    /// doesn't clear the text, because DrawSelected runs through here on each draw and would erase
    /// a message at once.
    /// </summary>
    private void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception failure) when (failure is IOException
            or InvalidDataException
            or UnauthorizedAccessException
            or FormatException
            or InvalidOperationException
            or TestFailure)
        {
            _problem = failure.Message;
        }
    }
}
