using System.Reflection;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>
/// Contains the interfaces by which objects describe themselves, such as <see cref="Taggable"/>. The game only uses these. The rest would tell an editor for
/// data assets which objects can be selected for a field, but there is no such editor yet.
/// </summary>
public class ListTypeAttribute(Type? type = null) : FieldAttribute
{
    private const BindingFlags AnyStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>An object that is categorised by a tag.</summary>
    public interface Taggable { string GetTag(); }

    public interface Droppable { string GetName(); }

    public interface Pathable { string GetPath(); }

    /// <summary>An object that knows the path of its templates.</summary>
    public interface PathProvider { string StagemoldPath { get; } }

    public Type? Type { get; } = type;

    /// <summary>The path of the selectable objects. Defaults to the type's static <c>StagemoldPath</c> property.</summary>
    public string? Path { get; init; } = (string?)type?.GetProperty("StagemoldPath", AnyStatic)?.GetValue(null);

    public string[] Paths { get; init; } = [];
    public string[] Affixes { get; init; } = [];
    public string? Conditions { get; init; }
    public bool IsTagField { get; init; }
    public bool UseTagAsPath { get; init; }
    public string TagField { get; init; } = "";
    public string TagValue { get; init; } = "";

    /// <summary>Returns the type's name and the conditions, which together identify a selection. In spite of its name, this contains no tag.</summary>
    public string TagAndCondition() => $"{Type?.FullName}-{Conditions}";
}
