using System.Collections;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>A piece that appears with an expression and later disappears.</summary>
public sealed partial class ExpressionComponent(ExpressionComponent.Lifetimes lifetime) : AvatarPiece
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
