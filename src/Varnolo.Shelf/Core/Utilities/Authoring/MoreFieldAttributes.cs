namespace Varnolo.Core.Utilities.Authoring;

// These attributes tell an editor for data assets how to show the fields. There is no such editor yet, so nothing reads them.

/// <summary>Shows a button that calls a method of the object.</summary>
internal sealed class ButtonAttribute(string method) : FieldAttribute
{
    public string Method { get; } = method;
    public bool DisableInEditMode { get; init; }
}

internal sealed class GroupHeaderAttribute(string header) : FieldAttribute
{
    public string Header { get; } = header;
}

internal sealed class FoldoutAttribute : FieldAttribute;

internal sealed class VerticalFieldLayoutAttribute : FieldAttribute;

internal sealed class HorizontalFieldLayoutAttribute(bool showLabel, params float[] ratios) : FieldAttribute
{
    public HorizontalFieldLayoutAttribute(params float[] ratios) : this(false, ratios) { }

    public bool ShowLabel { get; } = showLabel;
    public float[] Ratios { get; } = ratios;
}

internal sealed class MultipleComponentFieldAttribute(int minComponents = 2) : FieldAttribute
{
    public int MinComponents { get; } = minComponents;

    /// <summary>For the editor to set. −1 means that it hasn't yet.</summary>
    public int ComponentIndex { get; set; } = -1;
}

/// <summary>Shows a file or folder dialog instead of a text field for the path.</summary>
internal sealed class BrowsePathAttribute : FieldAttribute
{
    public enum Type { File, Folder }

    public Type PathType { get; init; }
    public string? Path { get; init; }
}

internal enum Combine { And, Or }

/// <summary>Shows a field only while other fields have certain values. A condition looks like <c>type: Image</c>.</summary>
internal sealed class ShowWhenAttribute(params string?[] conditions) : FieldAttribute
{
    private const string Separator = ":";

    /// <summary>The required values by field name. They include the space after the colon: for <c>type: Image</c>, the value is " Image".</summary>
    public IReadOnlyList<KeyValuePair<string, string>> Values { get; } =
    [
        .. from condition in conditions
           where !string.IsNullOrEmpty(condition)
           let colon = condition.IndexOf(Separator, StringComparison.Ordinal)
           select KeyValuePair.Create(condition[..colon], condition[(colon + Separator.Length)..])
    ];

    public Combine Combine { get; init; }
    public string? Label { get; init; }

    /// <summary>Whether the field is shown at the moment. For the editor to set.</summary>
    public bool Visible { get; set; } = true;
}
