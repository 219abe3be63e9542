namespace Varnolo.Core.Containers;

/// <summary>A common type for objects that group events. It has no members.</summary>
internal sealed class EventSet;
