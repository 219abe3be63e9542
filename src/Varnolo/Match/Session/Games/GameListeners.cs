namespace Varnolo.Match.Session.Games;

/// <summary>Listeners in the order in which they were added, each with an optional condition that selects games.</summary>
internal sealed class GameListeners<T> where T : class
{
    private readonly List<T> _listeners = [];
    private readonly Dictionary<T, GameParametersCondition> _conditions = [];

    /// <param name="condition">Replaces the previous condition, unless it is null.</param>
    public void Add(T listener, GameParametersCondition? condition = null)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
        if (condition != null) _conditions[listener] = condition;
    }

    public void Remove(T listener)
    {
        _listeners.Remove(listener);
        _conditions.Remove(listener);
    }

    /// <summary>Returns the current listeners. Adding or removing listeners doesn't change the returned array.</summary>
    public T[] Snapshot() => [.. _listeners];

    public bool Wants(T listener, GameParameters game) => !_conditions.TryGetValue(listener, out var condition) || condition(game);
}
