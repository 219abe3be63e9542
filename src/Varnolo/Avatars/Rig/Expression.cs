using System.Collections;
using Stagix;
using Varnolo.Core.Containers;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>An expression of an avatar. It's requested by its type, such as "Think" or "Angry".</summary>
public sealed class Expression(string type)
{
    public enum AnimationTypes { OneTime = 0, Loop = 1 }

    public string Type { get; } = type;

    /// <summary>How long the avatar takes to change to this expression, in seconds.</summary>
    public float FadeInTime { get; init; } = .5f;

    public Clip? AnimationClip { get; init; }

    /// <summary>Distinguishes expressions of the same type.</summary>
    public string? ClipName { get; init; }

    /// <summary>The name by which the clip is found.</summary>
    public string AnimationName => $"{Type}_{ClipName ?? "null"}";

    /// <summary>Objects that appear with the expression, such as steam.</summary>
    public IReadOnlyList<ExpressionComponent> ExpressionComponents { get; init; } = [];

    // Only stored for avatar editors. The clip itself says whether it repeats.
    public AnimationTypes AnimationType { get; init; }
    public Enablable<Clip>? StartClip { get; init; }
    public Clip? LoopClip { get; init; }
    public Enablable<Clip>? EndClip { get; init; }
}

/// <summary>A provider of expressions. If several offer the same type, the one with the highest priority is used.</summary>
internal interface ExpressionProvider
{
    int Priority { get; }
    Expression? GetExpression(string type);
    bool HasExpression(string type);
}

public abstract class ExpressionSource : Stageasset, ExpressionProvider
{
    public virtual int Priority => 0;

    public abstract Expression? GetExpression(string type);
    public abstract bool HasExpression(string type);

    /// <summary>Returns descriptions of expressions that can't be played correctly.</summary>
    public abstract IEnumerable<string> FindFaults();

    protected static bool HasInExpressions(string type, IEnumerable<Expression> expressions) => expressions.Any(expression => expression.Type == type);

    protected static bool HasInSources(string type, IEnumerable<ExpressionSource> sources) => sources.Any(source => source.HasExpression(type));

    protected static Expression? Get(string type, IEnumerable<Expression> expressions, IEnumerable<ExpressionSource> sources) =>
        expressions.FirstOrDefault(expression => expression.Type == type) ?? sources.FirstOrDefault(source => source.HasExpression(type))?.GetExpression(type);
}

/// <summary>A set of expressions that can also include other sources.</summary>
public sealed class ExpressionSet : ExpressionSource
{
    public List<Expression> Expressions { get; init; } = [];
    public List<ExpressionSource> Sources { get; init; } = [];

    public override Expression? GetExpression(string type) => Get(type, Expressions, Sources);

    public override bool HasExpression(string type) => HasInExpressions(type, Expressions) || HasInSources(type, Sources);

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

/// <summary>A piece that appears with an expression and later disappears.</summary>
public sealed class ExpressionComponent(ExpressionComponent.Lifetimes lifetime) : AvatarPiece
{
    /// <summary>When the piece disappears.</summary>
    public enum Lifetimes
    {
        /// <summary>At the end of the expression's clip.</summary>
        Expression = 0,

        /// <summary>At the end of its own clip.</summary>
        Animation = 1,

        /// <summary>After <see cref="ExpressionComponent.Time"/>.</summary>
        Time = 2,

        /// <summary>The same as <see cref="Custom"/>. For a number of seconds, use <see cref="Time"/>.</summary>
        Duration = 3,

        /// <summary>When other code destroys it.</summary>
        Custom = 4,
    }

    public Lifetimes Lifetime { get; } = lifetime;

    /// <summary>The piece's own clip, for <see cref="Lifetimes.Animation"/>.</summary>
    public Clip? Clip { get; init; }

    /// <summary>The number of seconds, for <see cref="Lifetimes.Time"/>.</summary>
    public float Time { get; init; }

    // Only stored for avatar editors. In the game, pieces disappear without an animation.
    public float AbortTime { get; init; }
    public ClipPlayer? ExitAnimation { get; init; }
    public Clip? ExitAnimationClip { get; init; }

    /// <summary>Connects the piece to the avatar. If the piece uses the avatar's colours, updates the traits of all components.</summary>
    public override void Embed()
    {
        base.Embed();
        if (Node.GetBelow<ColorTrait>(onlyActive: false) == null) return;
        foreach (var component in AvatarControl?.GetAvatarComponents() ?? []) component.UpdateTraits();
    }

    /// <summary>Shows the piece, and destroys it at the end of its lifetime.</summary>
    public void ShowExpression(Expression expression)
    {
        Embed();
        float? seconds = Lifetime switch
        {
            Lifetimes.Expression => expression.AnimationClip?.Duration ?? 0,
            Lifetimes.Animation => Clip?.Duration ?? 0,
            Lifetimes.Time => Time,
            _ => null,
        };
        if (seconds is { } time && Node.Stage != null) StartRoutine(DestroyAfter(time));
    }

    private IEnumerator DestroyAfter(float seconds)
    {
        for (var secondsLeft = seconds; secondsLeft > 0; secondsLeft -= Stage.Clock.Delta) yield return null;
        var list = AvatarControl?.DrawList;
        Node.DestroyNow();
        list?.RemoveDestroyed();
    }
}
