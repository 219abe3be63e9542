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

    /// <summary>Returns the listeners for this game. They can be added and removed during the enumeration, which doesn't change it.</summary>
    public IEnumerable<T> For(GameParameters game)
    {
        foreach (var listener in _listeners.ToArray())
            if (!_conditions.TryGetValue(listener, out var condition) || condition(game)) yield return listener;
    }
}
