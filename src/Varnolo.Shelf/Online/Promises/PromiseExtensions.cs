using System.Runtime.CompilerServices;

namespace Varnolo.Online.Promises;

/// <summary>More ways to connect promises with each other, and with groups.</summary>
internal static class PromiseExtensions
{
    /// <summary>Passes failures on to another handler, like <c>CatchAndPass</c>. Returns this promise, so that <c>Then</c> can follow.</summary>
    public static TPromise Pass<TPromise>(this TPromise promise, Handler handler) where TPromise : Handler
    {
        promise.CatchAndPass(handler);
        return promise;
    }

    /// <summary>Adds the promise to a group, which then receives its values and failures.</summary>
    public static TPromise Then<TPromise>(
        this TPromise promise, PromiseGroup group, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0, [CallerMemberName] string member = "")
        where TPromise : Handler
    {
        group.AddPromise(promise);
        promise.OnThen(file, line, member);
        return promise;
    }

    /// <summary>Adds a handler to a group, which then receives its failures. C# only chooses this method for variables of the type Handler.</summary>
    /// <param name="index">Ignored. A group keeps its promises in the order in which they are added.</param>
    public static Handler Then(this Handler handler, PromiseGroup group, int index = 0)
    {
        group.AddPromise(handler);
        return handler;
    }
}

/// <summary>Reads the results of promises with several values, or whose type isn't known at compile time.</summary>
internal static class PromiseGroupResults
{
    extension(PromiseGroup.Output results)
    {
        public PromiseGroup.Output.Set<T1, T2> GetResult<T1, T2>(Promise<T1, T2> promise) => results.Get<PromiseGroup.Output.Set<T1, T2>>(promise);

        public PromiseGroup.Output.Set<T1, T2, T3> GetResult<T1, T2, T3>(Promise<T1, T2, T3> promise) =>
            results.Get<PromiseGroup.Output.Set<T1, T2, T3>>(promise);

        public T GetResult<T>(Handler promise) => promise is Promise<T>
            ? results.Get<T>(promise)
            : throw new InvalidOperationException($"Cannot fetch result of type {typeof(T).FullName} from promise");

        public PromiseGroup.Output.Set<T1, T2> GetResult<T1, T2>(Handler promise) => promise is Promise<T1, T2>
            ? results.Get<PromiseGroup.Output.Set<T1, T2>>(promise)
            : throw new InvalidOperationException($"Cannot fetch result of type <{typeof(T1).FullName}, {typeof(T2).FullName}> from promise");

        public PromiseGroup.Output.Set<T1, T2, T3> GetResult<T1, T2, T3>(Handler promise) => promise is Promise<T1, T2, T3>
            ? results.Get<PromiseGroup.Output.Set<T1, T2, T3>>(promise)
            : throw new InvalidOperationException(
                $"Cannot fetch result of type <{typeof(T1).FullName}, {typeof(T2).FullName}, {typeof(T3).FullName}> from promise");
    }
}
