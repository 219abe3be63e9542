namespace Varnolo.Core.Utilities.Authoring;

// These attributes are for an editor for data assets. There is no such editor yet, so nothing reads them.

/// <summary>How an editor should show a list.</summary>
internal sealed class ListAttribute(bool add = true, bool remove = true, bool alwaysShow = false, bool defaultBackground = true) : FieldAttribute
{
    /// <summary>A list entry that can be created from another object dropped onto the list.</summary>
    public interface Castable { object? OnCastToList(object? dropped); }

    public bool Add { get; } = add;
    public bool Remove { get; } = remove;
    public bool AlwaysShow { get; } = alwaysShow;
    public bool DefaultBackground { get; } = defaultBackground;
    public bool ShowHeader { get; init; } = true;
    public bool ShowSearch { get; init; }
    public int PageSize { get; init; }
}

/// <summary>Marks a type that has fields with editable lists.</summary>
internal sealed class HasListAttribute : Attribute;

/// <summary>Offers the assets of a type as values for the field.</summary>
internal sealed class ListAssetsAttribute(Type? type = null) : ListTypeAttribute(type);

/// <summary>Offers the templates ("stagemolds") of a type as values for the field.</summary>
internal sealed class ListStagemoldsAttribute(Type? type = null) : ListTypeAttribute(type);
