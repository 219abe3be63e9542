using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Values;

namespace Varnolo.Debug.Qa;

/// <summary>Puts a value into one public member of a component for the length of a test, and its own back afterwards.</summary>
public sealed class TestField
{
    private readonly SerializedItem _originalValue = new(), _testValue = new();

    public TestField(Stagelet probexable, string fieldName)
    {
        (Probexable, FieldName) = (probexable, fieldName);
        UpdateOriginalValue();
    }

    public Stagelet Probexable { get; }

    public string FieldName { get; }

    /// <summary>Whether the component has the test's value now.</summary>
    public bool IsTestValueActive { get; private set; }

    public object? OriginalValue { get => _originalValue.Get(); set => _originalValue.Set(value); }

    public object? TestValue { get => _testValue.Get(); set => _testValue.Set(value); }

    public object? GetCurrentValue() => CoreU.Field.GetFieldContentViaPath(Probexable, FieldName);

    public void UpdateOriginalValue() => OriginalValue = GetCurrentValue();

    public void UpdateTestValue() => TestValue = GetCurrentValue();

    /// <summary>Applied again, it still knows what the component had before the first time.</summary>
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

    public bool IsSameAs(TestField other) => (Probexable, FieldName) == (other.Probexable, other.FieldName);

    public TestField Clone() => new(Probexable, FieldName) { OriginalValue = OriginalValue, TestValue = TestValue, IsTestValueActive = IsTestValueActive };

    private void Write(object? value)
    {
        var type = Probexable.GetType();
        if (Probexable.IsDestroyed || type.GetField(FieldName) == null && type.GetProperty(FieldName)?.CanWrite != true) throw new InvalidOperationException($"{type.Name} has no {FieldName} that can be written");
        CoreU.Field.SetFieldContentViaPath(Probexable, FieldName, value);
    }
}

/// <summary>Test values with a name, to be loaded together.</summary>
public sealed record TestFieldTemplate(string Id, string Name, TestField[] TestFields)
{
    public TestFieldTemplate(string name, IEnumerable<TestField> fields) : this(CoreU.RandomString(10), name, [.. fields.Select(static field => field.Clone())]) { }
}

public sealed partial class ManualTestManager
{
    public string NewTemplateName { get; set; } = "";

    public List<TestField> TestFields { get; } = [];

    public List<TestFieldTemplate> Templates { get; } = [];

    private IEnumerable<TestField> ActiveFields => TestFields.Where(static test => test.IsTestValueActive);

    /// <summary>Keeps the active values under a name. One that exists gives the new template its id.</summary>
    public void CreateTemplate()
    {
        var template = new TestFieldTemplate(NewTemplateName, ActiveFields);
        if (Templates.Find(other => other.Name == NewTemplateName) is { } before)
        {
            template = template with { Id = before.Id };
            Templates.Remove(before);
        }
        Templates.Add(template);
    }

    public TestFieldTemplate? GetTemplate(string id) => Templates.Find(template => template.Id == id);

    /// <summary>Writes the values of a template into the components that live now.</summary>
    public void LoadTemplate(string id)
    {
        foreach (var wanted in GetTemplate(id)?.TestFields ?? [])
        {
            var field = TestFields.Find(wanted.IsSameAs);
            if (field == null) TestFields.Add(field = new(wanted.Probexable, wanted.FieldName));
            field.TestValue = wanted.TestValue;
            field.ApplyTestValue();
        }
    }

    public void UpdateTemplate(string id) => Replace(id, template => new TestFieldTemplate(template.Name, ActiveFields) with { Id = id });

    public void RenameTemplate(string id) => Replace(id, template => template with { Name = NewTemplateName });

    public void DeleteTemplate(string id) => Templates.RemoveAll(template => template.Id == id);

    /// <summary>Gives every component its own values back, and forgets those that are gone.</summary>
    public void ClearTestFields()
    {
        foreach (var field in TestFields.ToArray())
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

    private void Replace(string id, Func<TestFieldTemplate, TestFieldTemplate> change)
    {
        if (Templates.FindIndex(template => template.Id == id) is >= 0 and var index) Templates[index] = change(Templates[index]);
    }
}
