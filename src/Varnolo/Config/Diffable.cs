namespace Varnolo.Config;

/// <summary>A table whose remote value only contains the differences from a baseline.</summary>
public interface IDiffableRemoteConfigData
{
    /// <summary>The id of the baseline that this table is, or that a change is based on.</summary>
    string? Baseline { get; }
}

/// <summary>A row that can be changed remotely. A new row must be empty, since any initial value would count as a change.</summary>
public interface IDiffableRemoteConfigDataItem
{
    /// <summary>A number or a string. A number never equals a string.</summary>
    object? Id { get; }
}
