namespace Varnolo.Core.Utilities.Authoring;

// These attributes tell an editor for data assets how to show the fields. The game itself doesn't use them.

[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public abstract class FieldAttribute : Attribute;
