namespace Varnolo.Match.Session.Games;

/// <summary>Listeners in the order in which they came, each with the games that it wants to hear of.</summary>
internal sealed class GameListeners<T> where T : class
{
    private readonly List<T> _listeners = [];
    private readonly Dictionary<T, GameParametersCondition> _conditions = [];

    /// <param name="condition">Replaces an earlier one; null leaves it.</param>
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

    /// <summary>Those who listen now; who comes or goes meanwhile changes nothing.</summary>
    public T[] Snapshot() => [.. _listeners];

    public bool Wants(T listener, GameParameters game) => !_conditions.TryGetValue(listener, out var condition) || condition(game);
}
