using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>Sets a public member of a component for a test, and restores its original value afterwards.</summary>
internal sealed class TestField
{
    [JsonProperty("testValue")] private readonly SerializedItem _testValue = new();
    private readonly SerializedItem _originalValue = new();

    public TestField(Stagelet component, string fieldName) : this(SceneObject.Create(component), fieldName) => UpdateOriginalValue();

    [JsonConstructor]
    private TestField([JsonProperty("probexable")] SceneObject component, string fieldName)
    {
        Component = component;
        FieldName = fieldName;
    }

    [JsonProperty("probexable")] public SceneObject Component { get; }

    /// <summary>The name of the component's member.</summary>
    [JsonProperty("fieldName")] public string FieldName { get; }

    /// <summary>Whether the component currently has the test value.</summary>
    [JsonIgnore] public bool IsTestValueActive { get; private set; }

    [JsonIgnore] public object? OriginalValue { get => _originalValue.Get(); set => _originalValue.Set(value); }

    [JsonIgnore] public object? TestValue { get => _testValue.Get(); set => _testValue.Set(value); }

    public object? GetCurrentValue() => CoreU.Field.GetFieldContentViaPath(Component.Get(), FieldName);

    public void UpdateOriginalValue() => OriginalValue = GetCurrentValue();

    public void UpdateTestValue() => TestValue = GetCurrentValue();

    /// <summary>Sets the member to the test value. Stores its original value first, unless the test value is already active.</summary>
    public void ApplyTestValue()
    {
        if (!IsTestValueActive) UpdateOriginalValue();
        Write(TestValue);
        IsTestValueActive = true;
    }

    public void ApplyOriginalValue()
    {
        Write(OriginalValue);
        IsTestValueActive = false;
    }

    public bool IsSameAs(TestField other) => Component.IsSameAs(other.Component) && FieldName == other.FieldName;

    public TestField Clone() => new(Component, FieldName) { OriginalValue = OriginalValue, TestValue = TestValue, IsTestValueActive = IsTestValueActive };

    private void Write(object? value)
    {
        var component = Component.Get();
        var type = component.GetType();
        var isWritable = type.GetField(FieldName) != null || type.GetProperty(FieldName)?.CanWrite == true;
        if (!isWritable) throw new InvalidOperationException($"{type.Name} has no writable member {FieldName}");
        // A name is the shortest form of a path. This also converts the value to the member's type.
        CoreU.Field.SetFieldContentViaPath(component, FieldName, value);
    }
}

/// <summary>A named set of test values that are loaded together.</summary>
[method: JsonConstructor]
internal sealed record TestFieldTemplate(
    [property: JsonProperty("id")] string Id, [property: JsonProperty("name")] string Name, [property: JsonProperty("testFields")] TestField[] TestFields)
{
    public TestFieldTemplate(string name, IEnumerable<TestField> fields)
        : this(CoreU.RandomString(10), name, [.. fields.Select(static field => field.Clone())]) { }
}

internal sealed partial class ManualTestManager
{
    private const string TemplatesKey = "TEST_TEMPLATES";

    /// <summary>The name that <see cref="CreateTemplate"/> and <see cref="RenameTemplate"/> give to a template.</summary>
    public string NewTemplateName { get; set; } = "";

    public List<TestField> TestFields { get; } = [];

    /// <summary>All templates. They are saved for later starts.</summary>
    public IReadOnlyList<TestFieldTemplate> Templates
    {
        get => field ??= ReadTemplates();
        private set
        {
            field = value;
            Stage.Prefs.Set(TemplatesKey, JsonConvert.SerializeObject(value));
        }
    }

    private IEnumerable<TestField> ActiveFields => TestFields.Where(static test => test.IsTestValueActive);

    /// <summary>Returns the existing test field for the same member of the same component. If there is none, adds and returns the new one.</summary>
    internal TestField GetOrAddTestField(TestField newField)
    {
        var existing = TestFields.Find(newField.IsSameAs);
        if (existing != null) return existing;
        TestFields.Add(newField);
        return newField;
    }

    /// <summary>Saves the active values as a template. It replaces an existing template with the same name and keeps its ID.</summary>
    public void CreateTemplate()
    {
        var template = new TestFieldTemplate(NewTemplateName, ActiveFields);
        var existing = Templates.FirstOrDefault(other => other.Name == NewTemplateName);
        if (existing != null) template = template with { Id = existing.Id };
        Templates = [.. Templates.Where(other => other != existing), template];
    }

    public TestFieldTemplate? GetTemplate(string id) => Templates.FirstOrDefault(template => template.Id == id);

    /// <summary>Applies a template's values to the components on the stage.</summary>
    public void LoadTemplate(string id)
    {
        foreach (var templateField in GetTemplate(id)?.TestFields ?? [])
        {
            var field = GetOrAddTestField(templateField.Clone());
            field.TestValue = templateField.TestValue;
            field.ApplyTestValue();
        }
    }

    public void UpdateTemplate(string id) => ReplaceTemplate(id, template => new TestFieldTemplate(template.Name, ActiveFields) with { Id = id });

    public void RenameTemplate(string id) => ReplaceTemplate(id, template => template with { Name = NewTemplateName });

    public void DeleteTemplate(string id) => Templates = [.. Templates.Where(template => template.Id != id)];

    /// <summary>Restores the original value of every active test field, and removes fields whose component no longer exists.</summary>
    public void ClearTestFields()
    {
        foreach (var field in ActiveFields.ToArray())
        {
            try
            {
                field.ApplyOriginalValue();
            }
            catch (InvalidOperationException)
            {
                TestFields.Remove(field);
            }
        }
    }

    private void ReplaceTemplate(string id, Func<TestFieldTemplate, TestFieldTemplate> change) =>
        Templates = [.. Templates.Select(template => template.Id == id ? change(template) : template)];

    private TestFieldTemplate[] ReadTemplates()
    {
        try
        {
            return JsonConvert.DeserializeObject<TestFieldTemplate[]>(Stage.Prefs.GetString(TemplatesKey)) ?? [];
        }
        catch (JsonException failure)
        {
            Log.Warning($"[ManualTestManager] Could not read the templates: {failure.Message}");
            return [];
        }
    }
}
