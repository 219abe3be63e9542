namespace Varnolo.Core.Utilities.Authoring;

// These attributes are for an editor for data assets. There is no such editor yet, so nothing reads them.

/// <summary>Marks a type that has fields with editable lists.</summary>
internal sealed class HasListAttribute : Attribute;

/// <summary>Offers the assets of a type as values for the field.</summary>
internal sealed class ListAssetsAttribute(Type? type = null) : ListTypeAttribute(type);

/// <summary>Offers the templates ("stagemolds") of a type as values for the field.</summary>
internal sealed class ListStagemoldsAttribute(Type? type = null) : ListTypeAttribute(type);
