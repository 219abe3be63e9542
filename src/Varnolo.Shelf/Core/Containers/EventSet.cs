namespace Varnolo.Core.Containers;

/// <summary>An empty class without a function. Nothing uses it at present.</summary>
internal sealed class EventSet;
