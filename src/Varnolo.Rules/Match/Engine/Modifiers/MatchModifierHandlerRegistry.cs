using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Engine;

/// <summary>
/// Finds the modifiers of a match by type, which its names call "handlers". It searches the list each time, so modifiers that are added later are found too.
/// </summary>
public sealed class MatchModifierHandlerRegistry(IReadOnlyList<IMatchModifier>? modifiers)
{
    /// <summary>Finds the first modifier of this type. Returns false if that one isn't a T, even if a later one is.</summary>
    public bool TryGetHandlerForMatch<T>(string handlerType, [NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier
    {
        modifier = Find(modifiers, handlerType) as T;
        return modifier != null;
    }

    internal static IMatchModifier? Find(IReadOnlyList<IMatchModifier>? modifiers, string handlerType)
    {
        for (var i = 0; i < modifiers?.Count; i++)
        {
            var modifier = modifiers[i];
            if (modifier.MatchHandlerType != handlerType) continue;
            // Without any time, the timed mode is switched off.
            var isSwitchedOff = modifier is TimedModeModifier { InitialTimerDuration: <= 0 };
            return isSwitchedOff ? null : modifier;
        }
        return null;
    }
}
