namespace Varnolo.Match.Engine;

/// <summary>Members of <see cref="RuleHandlerRegistry"/> that the game doesn't use.</summary>
public static class RuleHandlerRegistryExtensions
{
    public static IRuleHandler GetHandlerForRule(this RuleHandlerRegistry registry, string moveType) =>
        registry.GetRuleHandlers().FirstOrDefault(handler => handler.MoveType == moveType)
        ?? throw new ArgumentException($"No handler registered for move type: {moveType}");
}
