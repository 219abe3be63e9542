using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>
/// Shows all effects below it together. <see cref="Effect.Show"/> leaves out those that other code shows at their own place, see
/// <see cref="Effect.Inherit"/>. The methods with a position show all of them there.
/// </summary>
internal sealed class CompositeEffect : Effect
{
    public override float GetLifetime() => GetEffects().Select(static effect => effect.GetLifetime()).DefaultIfEmpty().Max();

    public override Callback ShowAt(Vector2 position) => ShowEach(effect => effect.ShowAt(position));

    public override Callback ShowAndDieAt(Vector2 position) => ShowEach(effect => effect.ShowAndDieAt(position));

    internal override void OnStop()
    {
        foreach (var effect in GetEffects()) effect.Stop();
    }

    protected override void OnShow(Callback callback)
    {
        foreach (var effect in GetEffects())
        {
            if (effect.Inherit) callback.LinkEventCalls(effect.Show());
        }
    }

    /// <summary>Returns all active effects below this one, including those inside other composite effects.</summary>
    private Effect[] GetEffects() => [.. Node.AllBelow<Effect>().Where(effect => effect != this)];

    /// <summary>Shows all effects, and returns the callback of the one that lasts longest.</summary>
    private Callback ShowEach(Func<Effect, Callback> show)
    {
        var effects = GetEffects();
        var longest = effects.MaxBy(static effect => effect.GetLifetime());
        foreach (var effect in effects)
            if (effect != longest) show(effect);
        return longest == null ? Callback.Instant : show(longest);
    }
}
