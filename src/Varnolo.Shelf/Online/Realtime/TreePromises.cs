using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Realtime;

/// <summary>The shared implementation of both sets of tree operations, which only differ in their messages.</summary>
internal static class TreePromises
{
    /// <summary>Begins the log entry of every operation, so that they stand out.</summary>
    private const string Prefix = " -|-             ";

    public static Promise Set(TreeNode reference, object? value)
    {
        Log.Info($"{Prefix}Set on {reference.Key}");
        return reference.Tree.Set(reference.Path, value).ToPromise();
    }

    public static Promise Remove(TreeNode reference)
    {
        Log.Info($"{Prefix}Remove on {reference.Key}");
        return reference.Tree.Set(reference.Path, null).ToPromise();
    }

    /// <summary>Reads a value. The promise fails if the read does, or if the value isn't a T.</summary>
    /// <param name="wrongTypeError">The error code for a value that isn't a T.</param>
    public static Promise<T> Get<T>(TreeNode query, string wrongTypeError)
    {
        var promise = new Promise<T>();
        var read = query.Tree.Read(query.Path);
        CoreNetExtensions.WhenCompleted(read, OnRead, reportFailureTo: promise);
        return promise;

        void OnRead()
        {
            var (key, value, _) = read.Result;
            var canBeNull = default(T) == null;
            if (value is T found) promise.Call(found);
            else if (value == null && canBeNull) promise.Call(default!);
            else promise.CallException(wrongTypeError, $"Response {value} for {key} was supposed to be of type {typeof(T).FullName}");
        }
    }

    /// <summary>Logs a read. Not all callers of <see cref="Get"/> do that, so it is a method of its own.</summary>
    public static void LogGet<T>(TreeNode query) => Log.Info($"{Prefix}Get on {query.Key} type {typeof(T).FullName}");
}
