namespace Varnolo.Core.Utilities.Authoring;

/// <summary>Marks a type that has fields with editable lists.</summary>
internal sealed class HasListAttribute : Attribute;

internal sealed class ListAssetsAttribute(Type? type = null) : ListTypeAttribute(type);

internal sealed class ListStagemoldsAttribute(Type? type = null) : ListTypeAttribute(type);
