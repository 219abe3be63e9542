namespace Varnolo.Core.Utilities.Authoring;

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

    /// <summary>The required values by field name, as the editor expects them: with the space after the colon.</summary>
    public IReadOnlyList<KeyValuePair<string, string>> Values { get; } =
    [
        .. from condition in conditions
           where !string.IsNullOrEmpty(condition)
           let colon = condition.IndexOf(Separator, StringComparison.Ordinal)
           select KeyValuePair.Create(condition[..colon], condition[(colon + Separator.Length)..])
    ];

    public Combine Combine { get; init; }
    public string? Label { get; init; }
    public bool Visible { get; set; } = true;
}
