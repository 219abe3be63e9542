namespace Varnolo.Match.Engine;

/// <summary>The modifiers of one match, found by their type.</summary>
public sealed class MatchModifierHandlerRegistry(IEnumerable<IMatchModifier>? modifiers)
{
    private readonly IMatchModifier[] _handlers = [.. modifiers ?? []];

    /// <summary>Only the first modifier of a type counts, even when it is of another class than asked for.</summary>
    public bool TryGetHandlerForMatch<T>(string handlerType, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier
    {
        modifier = Array.Find(_handlers, handler => handler.MatchHandlerType == handlerType) as T;
        return modifier != null;
    }
}
