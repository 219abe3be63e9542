using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Realtime;

/// <summary>Reads and writes nodes of the cloud's tree, and returns promises.</summary>
internal static class FirebaseExtensions
{
    public static Promise Set(this TreeNode reference, object? value) => TreePromises.Set(reference, value);

    /// <summary>Sets the given children and leaves the others unchanged.</summary>
    public static Promise Update(this TreeNode reference, IReadOnlyDictionary<string, object?> values) =>
        reference.Tree.Update(reference.Path, values).ToPromise();

    public static Promise Remove(this TreeNode reference) => TreePromises.Remove(reference);

    /// <summary>Returns the value, which must already be a T, or null if there is none.</summary>
    public static Promise<T> Get<T>(this TreeNode query)
    {
        Log.Info($"<color=#ffb256><b>Get</b></color> on {query.Key} type {typeof(T).FullName}");
        return TreePromises.Get<T>(query, "Invalid Response");
    }

    public static Promise<object> Get(this TreeNode query) => query.Get<object>();

    /// <summary>Returns the value as JSON, or null if there is none.</summary>
    public static Promise<string?> GetJson(this TreeNode query) => ReadJson(query).ToPromise();

    private static async Task<string?> ReadJson(TreeNode query)
    {
        var result = await query.Tree.Read(query.Path).ConfigureAwait(false);
        return result.Value == null ? null : result.Json;
    }
}
