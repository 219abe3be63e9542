namespace Varnolo.Config;

/// <summary>A table whose remote value only contains the differences from a baseline.</summary>
public interface IDiffableRemoteConfigData
{
    /// <summary>For a baseline, its own id. For a set of changes, the id of the baseline that they apply to.</summary>
    string? Baseline { get; }
}

/// <summary>A row that can be changed remotely. The constructor mustn't set any fields, since their values would count as changes.</summary>
public interface IDiffableRemoteConfigDataItem
{
    /// <summary>A number or a string. A number never equals a string.</summary>
    object? Id { get; }
}
