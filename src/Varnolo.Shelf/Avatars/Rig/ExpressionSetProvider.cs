namespace Varnolo.Avatars.Rig;

/// <summary>Lets something that an avatar wears bring expressions of its own.</summary>
internal sealed class ExpressionSetProvider(ExpressionSet expressionSet, int priority) : RigStagelet, ExpressionProvider
{
    public int Priority { get; } = priority;

    public Expression? GetExpression(string type) => expressionSet.GetExpression(type);

    public bool HasExpression(string type) => expressionSet.HasExpression(type);
}
