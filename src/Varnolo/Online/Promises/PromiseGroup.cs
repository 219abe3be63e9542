namespace Varnolo.Online.Promises;

/// <summary>
/// Waits for several promises. The callback runs once all of them have delivered a value, and again for each further value.
/// If one of the promises fails, so does the group.
/// </summary>
public sealed class PromiseGroup : Handler
{
    /// <summary>The promises, as their base class, because their values have different types.</summary>
    private readonly HashSet<Handler> _promises = [];
    private readonly Output _results = new();
    private Action<Output>? _callback;

    public bool IsComplete => _promises.All(_results.Contains);

    /// <summary>Sets the group's only callback.</summary>
    public Handler Then(Action<Output> callback)
    {
        _callback = callback;
        return this;
    }

    internal void AddPromise(Handler promise)
    {
        if (!_promises.Add(promise)) throw new ArgumentException("The promise is already part of the group", nameof(promise));
        promise.InternalPromiseGroupThen(value => OnPromiseCall(promise, value));
        promise.CatchAndPass(this);
    }

    private void OnPromiseCall(Handler promise, object? value)
    {
        _results.StoreValue(promise, value);
        if (IsComplete) _callback?.Invoke(_results);
    }

    /// <summary>The latest value of each promise, in the order in which their first values arrived.</summary>
    public sealed class Output
    {
        private readonly OrderedDictionary<Handler, object?> _values = [];

        public T GetResult<T>(Promise<T> promise) => Get<T>(promise);

        public List<T> GetResults<T>() => [.. _values.Values.Select(static value => (T)value!)];

        internal bool Contains(Handler promise) => _values.ContainsKey(promise);

        internal void StoreValue(Handler promise, object? value) => _values[promise] = value;

        /// <summary>Returns the latest value of a promise whose type isn't known at compile time.</summary>
        internal T Get<T>(Handler promise) => _values.TryGetValue(promise, out var value)
            ? (T)value!
            : throw new InvalidOperationException("Cannot fetch result of a promise that is not part of the PromiseGroup.");

        /// <summary>Two or three values that a promise delivers together, like a tuple.</summary>
        public abstract class Set;

        public sealed class Set<T1, T2>(T1 value1, T2 value2) : Set
        {
            public readonly T1 Value1 = value1;
            public readonly T2 Value2 = value2;
        }

        public sealed class Set<T1, T2, T3>(T1 value1, T2 value2, T3 value3) : Set
        {
            public readonly T1 Value1 = value1;
            public readonly T2 Value2 = value2;
            public readonly T3 Value3 = value3;
        }
    }
}

internal static class PromiseGroup_Extensions
{
    public static PromiseGroup ToPromiseGroup(this Handler[] promises)
    {
        var group = new PromiseGroup();
        foreach (var promise in promises) group.AddPromise(promise);
        return group;
    }
}
