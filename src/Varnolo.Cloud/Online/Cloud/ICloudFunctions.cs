namespace Varnolo.Online.Cloud;

/// <summary>Work that the cloud itself does, with rights that no player has.</summary>
public interface ICloudFunctions
{
    /// <summary>Calls a function of a region and answers its result: a map, a list or a plain value.</summary>
    Task<object?> Call(string region, string name, IReadOnlyDictionary<string, object?> request, CancellationToken cancellation = default);
}
