using Stagix;

namespace Varnolo.Core.Utilities.Authoring;

/// <summary>An empty field. Editors that list the fields of a component show a gap in its place.</summary>
internal readonly record struct Filler;

/// <summary>Documents that there is only one instance of something, for example <c>[Singularity("Owns the connection")]</c>. It has no effect.</summary>
[AttributeUsage(AttributeTargets.All)]
internal sealed class SingularityAttribute(string purpose) : Attribute
{
    public string Purpose { get; } = purpose;
}

/// <summary>Marks a node that belongs to the platform rather than the game, so that tools can find it.</summary>
internal sealed class PlatformHelper : Stagelet;
