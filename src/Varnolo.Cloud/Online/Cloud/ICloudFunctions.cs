namespace Varnolo.Online.Cloud;

/// <summary>Functions that run in the cloud, with rights that players don't have.</summary>
public interface ICloudFunctions
{
    /// <summary>Calls a function in a region and returns its result: a map, a list or a plain value.</summary>
    Task<object?> Call(string region, string name, IReadOnlyDictionary<string, object?> request, CancellationToken cancellation = default);
}
