namespace Varnolo.Core.Services;

/// <summary>The base of what views tell services.</summary>
public class Signal
{
    /// <summary>The name of the view that sends it.</summary>
    public string? SourceView { get; set; }
}

/// <summary>Typed messages from views to services. The named type counts, not the signal's own class.</summary>
public interface ISignalService : IService
{
    void Emit<T>(T signal) where T : Signal;
    void Subscribe<T>(Action<T> callback) where T : Signal;
    void UnSubscribe<T>(Action<T> callback) where T : Signal;

    /// <summary>Lets a function replace or change every signal of a type before anybody receives it.</summary>
    void SubscribeMutator<T>(Func<T, T> mutator) where T : Signal;
    void UnSubscribeMutator<T>(Func<T, T> mutator) where T : Signal;
}

public sealed class SignalService() : BaseService(autoInitialize: false), ISignalService
{
    private readonly Dictionary<Type, Delegate> _signalLookup = [];
    private readonly Dictionary<Type, Delegate> _mutatorLookup = [];

    public void Emit<T>(T signal) where T : Signal
    {
        if (_mutatorLookup.TryGetValue(typeof(T), out var mutators))
            foreach (var mutator in Delegate.EnumerateInvocationList((Func<T, T>)mutators))
                signal = mutator(signal);
        if (_signalLookup.TryGetValue(typeof(T), out var callbacks)) ((Action<T>)callbacks)(signal);
    }

    public void Subscribe<T>(Action<T> callback) where T : Signal => Add(_signalLookup, typeof(T), callback);

    public void UnSubscribe<T>(Action<T> callback) where T : Signal => Remove(_signalLookup, typeof(T), callback);

    public void SubscribeMutator<T>(Func<T, T> mutator) where T : Signal => Add(_mutatorLookup, typeof(T), mutator);

    public void UnSubscribeMutator<T>(Func<T, T> mutator) where T : Signal => Remove(_mutatorLookup, typeof(T), mutator);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static void Add(Dictionary<Type, Delegate> lookup, Type type, Delegate one) =>
        lookup[type] = Delegate.Combine(lookup.GetValueOrDefault(type), one);

    private static void Remove(Dictionary<Type, Delegate> lookup, Type type, Delegate one)
    {
        if (Delegate.Remove(lookup.GetValueOrDefault(type), one) is { } rest) lookup[type] = rest;
        else lookup.Remove(type);
    }
}

public static class SignalServiceExtensions
{
    /// <summary>Subscribes until the answer is disposed.</summary>
    public static IDisposable Listen<T>(this ISignalService signalService, Action<T> callback) where T : Signal
    {
        signalService.Subscribe(callback);
        return new Stagix.Subscription(() => signalService.UnSubscribe(callback));
    }
}
