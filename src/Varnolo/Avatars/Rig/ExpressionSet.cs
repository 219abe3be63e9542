using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>A provider of expressions. If several on an avatar offer the same type, the one with the highest priority is used.</summary>
internal interface ExpressionProvider
{
    int Priority { get; }
    bool HasExpression(string type);
    Expression? GetExpression(string type);
}

/// <summary>A provider of expressions that can be part of an <see cref="ExpressionSet"/>.</summary>
public abstract class ExpressionSource : Stageasset, ExpressionProvider
{
    public virtual int Priority => 0;

    public abstract bool HasExpression(string type);
    public abstract Expression? GetExpression(string type);

    /// <summary>Returns descriptions of expressions that can't be played correctly.</summary>
    public abstract IEnumerable<string> FindFaults();
}

/// <summary>A set of expressions that can also include other sources. The first match is used, whatever the priority of its source.</summary>
public sealed class ExpressionSet : ExpressionSource
{
    public List<Expression> Expressions { get; init; } = [];
    public List<ExpressionSource> Sources { get; init; } = [];

    public override bool HasExpression(string type) =>
        Expressions.Exists(expression => expression.Type == type) || Sources.Exists(source => source.HasExpression(type));

    public override Expression? GetExpression(string type) =>
        Expressions.Find(expression => expression.Type == type) ?? Sources.Find(source => source.HasExpression(type))?.GetExpression(type);

    public override IEnumerable<string> FindFaults() => Sources.SelectMany(static source => source.FindFaults());
}

/// <summary>Offers several expressions for the same type, so that avatars vary their reactions.</summary>
public sealed class ExpressionSelector(string sourceName) : ExpressionSource
{
    private Expression? _lastExpression;
    private int _roundRobinCounter;

    public enum RotationType { Random = 0, RoundRobin = 1, NonRepeatingRandom = 2 }

    public string SourceName { get; } = sourceName;
    public RotationType Rotation { get; init; }
    public List<Expression> Expressions { get; init; } = [];

    public override bool HasExpression(string type) => type == SourceName;

    /// <summary>Chooses an expression of this type. The next call may return another one.</summary>
    public override Expression? GetExpression(string type)
    {
        if (type != SourceName) return null;
        switch (Rotation)
        {
            case RotationType.RoundRobin:
                _roundRobinCounter = (_roundRobinCounter + 1) % Expressions.Count;
                return Expressions[_roundRobinCounter];

            case RotationType.NonRepeatingRandom:
                _lastExpression = Pick(Expressions.Where(expression => expression != _lastExpression));
                return _lastExpression;

            default:
                return Pick(Expressions);
        }
    }

    public override IEnumerable<string> FindFaults()
    {
        if (Expressions.Count == 0) yield return $"'{SourceName}' has nothing to choose from";
        if (Expressions.Count == 1 && Rotation == RotationType.NonRepeatingRandom) yield return $"'{SourceName}' has only one expression and may not repeat it";
    }

    // Picks a random expression. It doesn't use the game's seeded random numbers, which must stay the same for both players, even if they see different faces.
    private static Expression? Pick(IEnumerable<Expression> expressions) => expressions.GetRandom(useCoreRandom: false);
}
