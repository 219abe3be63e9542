using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>An empty field that separates groups of fields in a tool.</summary>
internal readonly record struct Filler;

/// <summary>Documents that only one instance of something exists, and what it is for. No code reads it.</summary>
[AttributeUsage(AttributeTargets.All)]
#pragma warning disable CS9113 // The purpose is only documentation.
internal sealed class SingularityAttribute(string purpose) : Attribute;
#pragma warning restore CS9113

/// <summary>Marks a node as part of the platform. It has no function of its own.</summary>
internal sealed class PlatformHelper : Stagelet;
