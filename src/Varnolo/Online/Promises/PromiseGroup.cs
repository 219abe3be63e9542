namespace Varnolo.Online.Promises;

/// <summary>
/// Combines promises. The callback runs once every promise has delivered a value, and again for each further value.
/// The group also receives their failures.
/// </summary>
public sealed class PromiseGroup : Handler
{
    private readonly OrderedDictionary<Handler, bool> _promises = [];
    private readonly Output _results = new();
    private Action<Output>? _callback;

    public bool IsComplete => _promises.Values.All(static isCalled => isCalled);

    /// <summary>Sets the group's only callback.</summary>
    public Handler Then(Action<Output> callback)
    {
        _callback = callback;
        return this;
    }

    internal void AddPromise(Handler promise)
    {
        _promises.Add(promise, false);
        promise.InternalPromiseGroupThen(value => OnPromiseCall(promise, value));
        promise.CatchAndPass(this);
    }

    private void OnPromiseCall(Handler promise, object? value)
    {
        _promises[promise] = true;
        _results.Keep(promise, value);
        if (IsComplete) _callback?.Invoke(_results);
    }

    /// <summary>The last value of each promise, in the order in which their first values arrived.</summary>
    public sealed class Output
    {
        /// <summary>The two or three values of a promise.</summary>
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

        private readonly OrderedDictionary<Handler, object?> _outputs = [];

        public T GetResult<T>(Promise<T> promise) => Find<T>(promise);

        public Set<T1, T2> GetResult<T1, T2>(Promise<T1, T2> promise) => Find<Set<T1, T2>>(promise);

        public Set<T1, T2, T3> GetResult<T1, T2, T3>(Promise<T1, T2, T3> promise) => Find<Set<T1, T2, T3>>(promise);

        // For promises whose type the caller doesn't know at compile time:

        public T GetResult<T>(Handler promise) => promise is Promise<T>
            ? Find<T>(promise)
            : throw new InvalidOperationException($"Cannot fetch result of type {typeof(T).FullName} from promise");

        public Set<T1, T2> GetResult<T1, T2>(Handler promise) => promise is Promise<T1, T2>
            ? Find<Set<T1, T2>>(promise)
            : throw new InvalidOperationException($"Cannot fetch result of type <{typeof(T1).FullName}, {typeof(T2).FullName}> from promise");

        public Set<T1, T2, T3> GetResult<T1, T2, T3>(Handler promise) => promise is Promise<T1, T2, T3>
            ? Find<Set<T1, T2, T3>>(promise)
            : throw new InvalidOperationException($"Cannot fetch result of type <{typeof(T1).FullName}, {typeof(T2).FullName}, {typeof(T3).FullName}> from promise");

        public List<T> GetResults<T>() => [.. _outputs.Values.Select(static value => (T)value!)];

        internal void Keep(Handler promise, object? value) => _outputs[promise] = value;

        private T Find<T>(Handler promise) => _outputs.TryGetValue(promise, out var value)
            ? (T)value!
            : throw new InvalidOperationException("Cannot fetch result of a promise that is not part of the PromiseGroup.");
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
