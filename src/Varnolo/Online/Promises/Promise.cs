using System.Runtime.CompilerServices;
using Varnolo.Core.Services;

namespace Varnolo.Online.Promises;

/// <summary>
/// A promise without a value, which only reports that an operation has succeeded. The code that runs the operation calls <see cref="Call"/>.
/// The code that waits for it sets a callback with <see cref="Then"/>.
/// </summary>
public sealed class Promise : PromiseOf<Unit>
{
    /// <summary>Creates a promise that is already fulfilled. Callbacks run as soon as they are attached.</summary>
    public static Promise Instant()
    {
        var promise = new Promise();
        promise.FulfilFromStart(default);
        return promise;
    }

    /// <summary>Fulfils the promise. Can be called from any thread.</summary>
    public void Call() => Deliver(default);

    /// <summary>Sets the callback. The compiler fills in the other arguments, which the log needs if a failure isn't handled.</summary>
    public Handler Then(Action callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(_ => callback(), file, line, member);

    private protected override object? ToGroupResult(Unit values) => null;
}

/// <summary>
/// A promise of a value. The code that produces the value passes it to <see cref="Call"/>. The code that waits for it sets a callback with <see cref="Then"/>.
/// </summary>
public sealed class Promise<T> : PromiseOf<T>
{
    /// <inheritdoc cref="Promise.Instant"/>
    public static Promise<T> Instant(T value)
    {
        var promise = new Promise<T>();
        promise.FulfilFromStart(value);
        return promise;
    }

    /// <inheritdoc cref="Promise.Call"/>
    public void Call(T value) => Deliver(value);

    /// <inheritdoc cref="Promise.Then"/>
    public Handler Then(Action<T> callback, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "") =>
        Attach(callback, file, line, member);

    private protected override object? ToGroupResult(T value) => value;
}
