using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>An empty field: it keeps groups of fields apart where a tool shows them.</summary>
internal readonly record struct Filler;

/// <summary>Says of a thing that there is one, and what for. Nothing reads it.</summary>
[AttributeUsage(AttributeTargets.All)]
#pragma warning disable CS9113 // The purpose is for whoever reads the code.
internal sealed class SingularityAttribute(string purpose) : Attribute;
#pragma warning restore CS9113

/// <summary>Marks a node as one that belongs to the platform; it does nothing by itself.</summary>
internal sealed class PlatformHelper : Stagelet;
