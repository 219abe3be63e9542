using Stagix;

namespace Varnolo.Core.Services;

/// <summary>The base class of messages from views to services.</summary>
public class Signal
{
    /// <summary>The name of the view that sent the signal.</summary>
    public string? SourceView { get; set; }
}

/// <summary>Typed messages from views to services. Subscribers are found by the type argument, not by the signal's runtime type.</summary>
public interface ISignalService : IService
{
    void Emit<T>(T signal) where T : Signal;
    void Subscribe<T>(Action<T> callback) where T : Signal;

    /// <summary>Removes a callback. If it was subscribed several times, this removes the one that was added last, as with a C# event.</summary>
    void UnSubscribe<T>(Action<T> callback) where T : Signal;

    /// <summary>Registers a function that can replace or change every signal of a type before subscribers receive it.</summary>
    void SubscribeMutator<T>(Func<T, T> mutator) where T : Signal;

    /// <summary>Removes a mutator. If it was subscribed several times, this removes the one that was added first.</summary>
    void UnSubscribeMutator<T>(Func<T, T> mutator) where T : Signal;
}

internal sealed class SignalService() : BaseService(autoInitialize: false), ISignalService
{
    // Arrays are replaced, never modified: changes made while a signal is being emitted take effect from the next one.
    private readonly Dictionary<Type, Delegate[]> _signalLookup = [];
    private readonly Dictionary<Type, Delegate[]> _mutatorLookup = [];

    public void Emit<T>(T signal) where T : Signal
    {
        foreach (var mutator in GetCallbacks<T>(_mutatorLookup)) signal = ((Func<T, T>)mutator)(signal);
        foreach (var callback in GetCallbacks<T>(_signalLookup)) ((Action<T>)callback)(signal);
    }

    public void Subscribe<T>(Action<T> callback) where T : Signal => _signalLookup[typeof(T)] = [.. GetCallbacks<T>(_signalLookup), callback];

    public void UnSubscribe<T>(Action<T> callback) where T : Signal
    {
        var lastIndex = Array.LastIndexOf(GetCallbacks<T>(_signalLookup), callback);
        RemoveAt<T>(_signalLookup, lastIndex);
    }

    public void SubscribeMutator<T>(Func<T, T> mutator) where T : Signal => _mutatorLookup[typeof(T)] = [.. GetCallbacks<T>(_mutatorLookup), mutator];

    public void UnSubscribeMutator<T>(Func<T, T> mutator) where T : Signal
    {
        // For callbacks it's the last one. That only makes a difference if the same function was added twice.
        var firstIndex = Array.IndexOf(GetCallbacks<T>(_mutatorLookup), mutator);
        RemoveAt<T>(_mutatorLookup, firstIndex);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private static Delegate[] GetCallbacks<T>(Dictionary<Type, Delegate[]> lookup) => lookup.GetValueOrDefault(typeof(T), []);

    private static void RemoveAt<T>(Dictionary<Type, Delegate[]> lookup, int index)
    {
        if (index < 0) return;
        var callbacks = GetCallbacks<T>(lookup);
        lookup[typeof(T)] = [.. callbacks[..index], .. callbacks[(index + 1)..]];
    }
}

public static class SignalServiceExtensions
{
    /// <summary>Subscribes until the returned object is disposed.</summary>
    public static IDisposable Listen<T>(this ISignalService signalService, Action<T> callback) where T : Signal
    {
        signalService.Subscribe(callback);
        return new Subscription(() => signalService.UnSubscribe(callback));
    }
}
