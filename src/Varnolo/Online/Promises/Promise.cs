using System.Runtime.CompilerServices;
using Varnolo.Core.Services;

namespace Varnolo.Online.Promises;

/// <summary>
/// A promise without a value, which only reports completion. As in the other classes here, <c>Call</c> fulfils the promise, and <c>Then</c> sets the callback.
/// The compiler fills in the other arguments of <c>Then</c>, which the log needs if a failure isn't handled.
/// </summary>
public sealed class Promise : PromiseOf<Promise, Unit>
{
    /// <inheritdoc cref="PromiseOf{TSelf, TValues}.CreateFulfilled"/>
    public static Promise Instant() => CreateFulfilled(default);

    public void Call() => Deliver(default);

    public Handler Then(Action callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(_ => callback(), file, line, member);

    private protected override object? Pack(Unit values) => null;
}

/// <inheritdoc cref="PromiseOf{TSelf, TValues}"/>
public sealed class Promise<T> : PromiseOf<Promise<T>, T>
{
    /// <inheritdoc cref="PromiseOf{TSelf, TValues}.CreateFulfilled"/>
    public static Promise<T> Instant(T value) => CreateFulfilled(value);

    public void Call(T value) => Deliver(value);

    public Handler Then(Action<T> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(callback, file, line, member);

    private protected override object? Pack(T values) => values;
}

/// <inheritdoc cref="PromiseOf{TSelf, TValues}"/>
public sealed class Promise<T1, T2> : PromiseOf<Promise<T1, T2>, (T1, T2)>
{
    /// <inheritdoc cref="PromiseOf{TSelf, TValues}.CreateFulfilled"/>
    public static Promise<T1, T2> Instant(T1 value1, T2 value2) => CreateFulfilled((value1, value2));

    public void Call(T1 value1, T2 value2) => Deliver((value1, value2));

    public Handler Then(Action<T1, T2> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(values => callback(values.Item1, values.Item2), file, line, member);

    private protected override object Pack((T1, T2) values) => new PromiseGroup.Output.Set<T1, T2>(values.Item1, values.Item2);
}

/// <inheritdoc cref="PromiseOf{TSelf, TValues}"/>
public sealed class Promise<T1, T2, T3> : PromiseOf<Promise<T1, T2, T3>, (T1, T2, T3)>
{
    /// <inheritdoc cref="PromiseOf{TSelf, TValues}.CreateFulfilled"/>
    public static Promise<T1, T2, T3> Instant(T1 value1, T2 value2, T3 value3) => CreateFulfilled((value1, value2, value3));

    public void Call(T1 value1, T2 value2, T3 value3) => Deliver((value1, value2, value3));

    public Handler Then(
        Action<T1, T2, T3> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(values => callback(values.Item1, values.Item2, values.Item3), file, line, member);

    private protected override object Pack((T1, T2, T3) values) => new PromiseGroup.Output.Set<T1, T2, T3>(values.Item1, values.Item2, values.Item3);
}
