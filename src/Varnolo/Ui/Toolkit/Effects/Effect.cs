using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Sound;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>A short visual effect. The methods that show it return a callback that is called when the effect is over.</summary>
public abstract class Effect : Stagelet
{
    // How long copies are kept after the end of the effect, in seconds. Particles and sounds may last longer than specified.
    private const float DestroyDelay = 1;

    /// <summary>Whether a composite effect that contains this one also shows it.</summary>
    public bool Inherit { get; set; } = true;

    /// <summary>Builds copies, for effects that are shown in several places at once.</summary>
    public Stagemold? Mold { get; init; }

    public bool Showing { get; internal set; }

    /// <summary>Shows all effects. Returns the callback of the longest one, or null if none takes any time.</summary>
    public static Callback? PlaySet(IEnumerable<Effect> effects)
    {
        Callback? longest = null;
        var maxLifetime = 0f;
        foreach (var effect in effects)
        {
            var callback = effect.Show();
            var lifetime = effect.GetLifetime();
            if (lifetime <= maxLifetime) continue;
            longest = callback;
            maxLifetime = lifetime;
        }
        return longest;
    }

    public Callback Show()
    {
        var callback = new Callback();
        Node.Active = true;
        Showing = true;
        OnShow(callback);
        Node.Get<NoiseEffect>()?.Play();
        var wait = StartRoutine(WaitForEnd(callback));
        if (wait.IsDone)
        {
            // A node above this one is switched off. There is nothing to see, so the caller goes on immediately.
            Showing = false;
            return Callback.Instant;
        }
        // If the node is switched off during the effect, the wait ends early, and the caller's action doesn't run.
        wait.Ended += _ => callback.Settle();
        return callback;
    }

    /// <summary>Only stops what can be seen. Callers that wait for the effect still wait until its usual end.</summary>
    public void Stop()
    {
        Showing = false;
        OnStop();
    }

    /// <param name="position">In world coordinates.</param>
    public virtual Callback ShowAt(Vector2 position)
    {
        Node.WorldPosition = position;
        return Show();
    }

    /// <summary>Shows a copy next to the original in the tree, but at another position. It is destroyed when the effect is over.</summary>
    public virtual Callback ShowAndDieAt(Vector2 position) => ShowAndDieAt(position, Node.Parent);

    /// <summary>Shows a copy below another node. It is destroyed when the effect is over.</summary>
    public virtual Callback ShowAndDieAt(Vector2 position, Stagenode? parent)
    {
        var copy = CopyTo(position, parent);
        Timer.Run(() => copy.IfAlive()?.Node.Destroy(), copy.GetLifetime() + DestroyDelay);
        Effector.Instance?.TriggerEffectInstantiateListeners(copy);
        return copy.Show();
    }

    /// <summary>How long the effect lasts, in seconds.</summary>
    public abstract float GetLifetime();

    internal abstract void OnStop();

    /// <param name="callback">The callback for the end of the effect. Can be linked to an animation, so that callers can also wait for its events.</param>
    protected abstract void OnShow(Callback callback);

    internal Effect Copy(Stagenode? parent)
    {
        var mold = Mold ?? throw new InvalidOperationException($"[{GetType().Name}] '{Node.Name}' has no mold for new copies");
        var copy = mold.Instantiate();
        if (parent != null) parent.Add(copy);
        else (Node.Scene ?? Stage.Scenes.Persistent).Add(copy);
        copy.Active = true;
        return copy.GetBelow<Effect>() ?? throw new InvalidOperationException($"[{GetType().Name}] The mold of '{Node.Name}' does not create an effect");
    }

    internal Effect CopyTo(Vector2 position, Stagenode? parent)
    {
        var copy = Copy(parent);
        copy.Node.Scale = Node.Scale;
        copy.Node.WorldPosition = position;
        copy.Node.WorldRotation = Node.WorldRotation;
        return copy;
    }

    private IEnumerator WaitForEnd(Callback callback)
    {
        yield return Wait.Seconds(GetLifetime());
        Showing = false;
        callback.Call();
    }
}

/// <summary>Plays the particles on its node and below it.</summary>
public sealed class ParticleEffect : Effect
{
    public override float GetLifetime() => Systems.Select(static system => system.Duration + system.Style.Life.High).DefaultIfEmpty().Max();

    internal override void OnStop()
    {
        foreach (var system in Systems) system.Stop();
    }

    protected override void OnShow(Callback callback)
    {
        foreach (var system in Systems) system.Play();
    }

    protected override void OnDisable() => Stop();

    private IEnumerable<ParticleSystem> Systems => Node.AllBelow<ParticleSystem>();
}

/// <summary>Plays the animatables on its node and below it.</summary>
public sealed class AnimationEffect : Effect
{
    /// <summary>
    /// Whether to play only the animatables on the node itself. If false, graphics also stop receiving taps, so that they don't block what is behind them.
    /// </summary>
    public bool Local { get; init; }

    public override float GetLifetime() => GetAnimatables().Select(static animatable => animatable.AnimationClip?.Duration ?? 0).DefaultIfEmpty().Max();

    internal override void OnStop() { }

    protected override void OnShow(Callback callback)
    {
        if (!Local)
            foreach (var graphic in Node.AllBelow<Graphic>()) graphic.CatchesInput = false;
        foreach (var animatable in GetAnimatables().ToArray()) callback.LinkEventCalls(animatable.Play());
    }

    private IEnumerable<Animatable> GetAnimatables() => Local ? Node.GetAll<Animatable>() : Node.AllBelow<Animatable>(onlyActive: false);
}
