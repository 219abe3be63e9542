namespace Varnolo.Avatars.Rig;

/// <summary>Lets an item that an avatar wears provide its own expressions.</summary>
internal sealed class ExpressionSetProvider(ExpressionSet expressionSet, int priority) : RigStagelet, ExpressionProvider
{
    public int Priority { get; } = priority;

    public Expression? GetExpression(string type) => expressionSet.GetExpression(type);

    public bool HasExpression(string type) => expressionSet.HasExpression(type);
}
