namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Tells an editor for game settings that this group of parameters can be enabled and disabled.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
internal sealed class EnableParametersAttribute : Attribute;

/// <summary>Tells an editor that it can find the value of this member itself.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
internal sealed class AcquireAttribute : Attribute;
