using System.Runtime.CompilerServices;

namespace Varnolo.Online.Promises;

/// <summary>A promise of two values. It works like <see cref="Promise{T}"/>.</summary>
public sealed class Promise<T1, T2> : PromiseOf<(T1, T2)>
{
    /// <summary>Returns a promise that is already fulfilled.</summary>
    public static Promise<T1, T2> Instant(T1 value1, T2 value2)
    {
        var promise = new Promise<T1, T2>();
        promise.FulfilFromStart((value1, value2));
        return promise;
    }

    /// <summary>Fulfils the promise with these values. Can be called from any thread.</summary>
    public void Call(T1 value1, T2 value2) => Deliver((value1, value2));

    /// <inheritdoc cref="Promise.Then"/>
    public Handler Then(Action<T1, T2> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(values => callback(values.Item1, values.Item2), file, line, member);

    private protected override object ToGroupResult((T1, T2) values) => new PromiseGroup.Output.Set<T1, T2>(values.Item1, values.Item2);
}

/// <summary>A promise of three values. It works like <see cref="Promise{T}"/>.</summary>
public sealed class Promise<T1, T2, T3> : PromiseOf<(T1, T2, T3)>
{
    /// <summary>Returns a promise that is already fulfilled.</summary>
    public static Promise<T1, T2, T3> Instant(T1 value1, T2 value2, T3 value3)
    {
        var promise = new Promise<T1, T2, T3>();
        promise.FulfilFromStart((value1, value2, value3));
        return promise;
    }

    /// <summary>Fulfils the promise with these values. Can be called from any thread.</summary>
    public void Call(T1 value1, T2 value2, T3 value3) => Deliver((value1, value2, value3));

    /// <inheritdoc cref="Promise.Then"/>
    public Handler Then(
        Action<T1, T2, T3> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(values => callback(values.Item1, values.Item2, values.Item3), file, line, member);

    private protected override object ToGroupResult((T1, T2, T3) values) => new PromiseGroup.Output.Set<T1, T2, T3>(values.Item1, values.Item2, values.Item3);
}
