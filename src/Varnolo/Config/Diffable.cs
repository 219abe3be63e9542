namespace Varnolo.Config;

/// <summary>A table whose remote value holds only what differs from a baseline.</summary>
public interface IDiffableRemoteConfigData
{
    /// <summary>The id of the baseline that the table is, or that a change was made against.</summary>
    string? Baseline { get; }
}

/// <summary>
/// A row that can be changed from afar. A new one is blank: whatever it held from the start would count as a change.
/// </summary>
public interface IDiffableRemoteConfigDataItem
{
    /// <summary>A number or a text; the two never match each other.</summary>
    object? Id { get; }
}
