/*
 * Lets a tester change a component's value by typing the object, the field and the value, and
 * manages the saved templates below that. OnEnable collects the marked fields, DrawGUI offers them
 * as shortcuts that fill in the text boxes, and Apply reads those boxes. The test values and
 * templates are held by the ManualTestManager, so without one nothing is drawn. Apply and Load run
 * through Try, which shows expected failures in red on the screen.
 */
using Newtonsoft.Json;
using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>
/// Sets values of components for a test, and saves them as named templates. The cheat "template" loads a template by name.
/// </summary>
internal sealed class DebugScreenTestFields : DebugScreen
{
    private string _object = "", _field = "", _value = "", _problem = "";
    private string? _selectedTemplateId;
    private MarkedField[] _markedFields = [];

    public override string GetName() => "Tool/Test Fields";

    public override void DrawGUI(int width, int height)
    {
        if (ManualTestManager.Instance is not { } tests) return;
        var marked = Gui.Buttons(_markedFields, static marked => $"{marked.Component.GetType().Name}.{marked.Field}");
        if (marked != null)
        {
            _object = $"{SceneObject.Create(marked.Component)}";
            _field = marked.Field;
        }
        Gui.Field("Object: ", ref _object, 340);
        Gui.Field("Field: ", ref _field, 140);
        Gui.Beside();
        Gui.Field("Value: ", ref _value, 100);
        if (Gui.Button("Apply")) Try(() => Apply(tests));
        if (_problem != "") Gui.Paragraph(_problem, Gui.Red);
        foreach (var test in tests.TestFields.Where(static test => test.IsTestValueActive))
            Gui.Paragraph($"{test.Component.Name} {test.FieldName} = {test.TestValue}, was {test.OriginalValue}");
        if (tests.TestFields.Count > 0 && Gui.Button("Clear")) tests.ClearTestFields();

        Gui.Space(10);
        Gui.Bold("Templates");
        // A property can't be passed by ref, so the name goes through a local and is written back.
        var name = tests.NewTemplateName;
        Gui.Field("Name: ", ref name, 220);
        tests.NewTemplateName = name;
        Gui.Beside();
        if (Gui.Button("Create", isEnabled: name != "")) tests.CreateTemplate();
        if (Gui.Buttons(tests.Templates, static template => template.Name) is { } chosen)
        {
            _selectedTemplateId = chosen.Id;
            tests.NewTemplateName = chosen.Name;
        }
        // Only the ID is kept, and the template is looked up again on each draw, so its details
        // disappear once GetTemplate no longer finds it.
        if (_selectedTemplateId == null || tests.GetTemplate(_selectedTemplateId) is not { } selected) return;
        Gui.Space(6);
        Gui.Label($"{selected.Name}: {selected.TestFields.Length} values");
        if (Gui.Button("Load")) Try(() => tests.LoadTemplate(_selectedTemplateId));
        Gui.Beside();
        if (Gui.Button("Update")) tests.UpdateTemplate(_selectedTemplateId);
        Gui.Beside();
        if (Gui.Button("Rename")) tests.RenameTemplate(_selectedTemplateId);
        Gui.Beside();
        if (Gui.Button("Delete")) tests.DeleteTemplate(_selectedTemplateId);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        var components = Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<Stagelet>());
        // Components that appear later are not offered until the screen is enabled again.
        _markedFields = [.. components.SelectMany(static component => MarkedMembers.FieldsOf(component).Select(field => new MarkedField(component, field)))];
    }

    private void Apply(ManualTestManager tests)
    {
        if (SceneObject.Parse(_object).Get() is not Stagelet component) throw new FormatException($"{_object} is not a component");
        var test = tests.GetOrAddTestField(new TestField(component, _field));
        var current = test.GetCurrentValue();
        var isText = current is null or string;
        // The current value decides how the text is read. A string or null takes it exactly as
        // typed; otherwise it is JSON for the value's runtime type, so typing 12 over an int of 3
        // gives the int 12.
        test.TestValue = isText ? _value : JsonConvert.DeserializeObject(_value, current!.GetType());
        test.ApplyTestValue();
    }

    private sealed record MarkedField(Stagelet Component, string Field);

    /// <summary>
    /// Exceptions of other types pass through to the caller. A message stays until a later action
    /// succeeds or replaces it.
    /// </summary>
    private void Try(Action action)
    {
        try
        {
            action();
            _problem = "";
        }
        catch (Exception failure) when (failure is InvalidOperationException or FormatException or JsonException or ArgumentException)
        {
            _problem = failure.Message;
        }
    }
}
