using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>The type of fields without a value. Editors that list a component's fields show them as a gap between two groups.</summary>
internal readonly record struct Filler;

/// <summary>Tells readers of the code that only one instance of something exists, and what it is for.</summary>
[AttributeUsage(AttributeTargets.All)]
#pragma warning disable CS9113 // The purpose is written for readers, so no code needs it.
internal sealed class SingularityAttribute(string purpose) : Attribute;
#pragma warning restore CS9113

/// <summary>Marks a node that belongs to the platform rather than the game, so that tools can find it.</summary>
internal sealed class PlatformHelper : Stagelet;
