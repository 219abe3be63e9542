using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Realtime;

/// <summary>Reads and writes places of the cloud's tree, with promises for answers.</summary>
internal static class FirebaseExtensions
{
    public static Promise Set(this TreeNode reference, object? value) => TreePromises.Set(reference, value);

    /// <summary>Sets the named children and leaves the others.</summary>
    public static Promise Update(this TreeNode reference, IReadOnlyDictionary<string, object?> values) =>
        reference.Tree.Update(reference.Path, values).ToPromise();

    public static Promise Remove(this TreeNode reference) => TreePromises.Remove(reference);

    /// <summary>The value if it is a T; it is not converted. Where nothing lies the answer is null.</summary>
    public static Promise<T> Get<T>(this TreeNode query)
    {
        Log.Info($"<color=#ffb256><b>Get</b></color> on {query.Key} type {typeof(T).FullName}");
        return TreePromises.Get<T>(query, "Invalid Response");
    }

    public static Promise<object> Get(this TreeNode query) => query.Get<object>();

    /// <summary>The value as JSON; null where nothing lies.</summary>
    public static Promise<string?> GetJson(this TreeNode query)
    {
        var promise = new Promise<string?>();
        var read = query.Tree.Read(query.Path);
        CoreNetExtensions.After(read, promise, () => promise.Call(read.Result.Value == null ? null : read.Result.Json));
        return promise;
    }
}
