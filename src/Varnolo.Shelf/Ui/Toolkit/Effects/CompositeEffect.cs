using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>
/// Shows all effects below it together. Those that don't <see cref="Effect.Inherit"/> have their own place and are shown by other code, so they are only
/// included when the effects are shown at a given position.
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

    protected override void OnShow(Callback handle)
    {
        foreach (var effect in GetEffects())
            if (effect.Inherit) handle.LinkEventCalls(effect.Show());
    }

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
