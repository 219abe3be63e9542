using System.Reflection;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>How a tool should let people edit a list.</summary>
internal sealed class ListAttribute(bool add = true, bool remove = true, bool alwaysShow = false, bool defaultBackground = true) : FieldAttribute
{
    /// <summary>An entry that can be made from something else that is dropped onto its list.</summary>
    public interface Castable { object? OnCastToList(object? dropped); }

    public bool Add { get; } = add;
    public bool Remove { get; } = remove;
    public bool AlwaysShow { get; } = alwaysShow;
    public bool DefaultBackground { get; } = defaultBackground;
    public bool ShowHeader { get; init; } = true;
    public bool ShowSearch { get; init; }
    public int PageSize { get; init; }
}

/// <summary>Marks a type whose fields hold lists to be edited.</summary>
internal sealed class HasListAttribute : Attribute;

/// <summary>Which things of a type a field offers to choose from.</summary>
public class ListTypeAttribute(Type? type = null) : FieldAttribute
{
    private const BindingFlags AnyStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Something that tells by a tag what kind it is.</summary>
    public interface Taggable { string GetTag(); }

    public interface Droppable { string GetName(); }

    public interface Pathable { string GetPath(); }

    /// <summary>Something that tells where its templates lie.</summary>
    public interface PathProvider { string StagemoldPath { get; } }

    public Type? Type { get; } = type;

    /// <summary>Where to look for them; types that know it say so in a static <c>StagemoldPath</c>.</summary>
    public string? Path { get; init; } = (string?)type?.GetProperty("StagemoldPath", AnyStatic)?.GetValue(null);

    public string[] Paths { get; init; } = [];
    public string[] Affixes { get; init; } = [];
    public string? Conditions { get; init; }
    public bool IsTagField { get; init; }
    public bool UseTagAsPath { get; init; }
    public string TagField { get; init; } = "";
    public string TagValue { get; init; } = "";

    public string TagAndCondition() => $"{Type?.FullName}-{Conditions}";
}

internal sealed class ListAssetsAttribute(Type? type = null) : ListTypeAttribute(type);

internal sealed class ListStagemoldsAttribute(Type? type = null) : ListTypeAttribute(type);
