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
            var effectEnded = effect.Show();
            var lifetime = effect.GetLifetime();
            if (lifetime <= maxLifetime) continue;
            longest = effectEnded;
            maxLifetime = lifetime;
        }
        return longest;
    }

    public Callback Show()
    {
        var effectEnded = new Callback();
        Node.Active = true;
        Showing = true;
        OnShow(effectEnded);
        Node.Get<NoiseEffect>()?.Play();
        var routine = StartRoutine(WaitForEnd(effectEnded));
        if (routine.IsDone)
        {
            // A node above this one is switched off. There is nothing to see, so the caller goes on immediately.
            Showing = false;
            effectEnded.BecomeInstant();
            return effectEnded;
        }
        // If the node is switched off during the effect, the routine ends early. Settling then ends the wait without running the caller's action.
        routine.Ended += _ => effectEnded.Settle();
        return effectEnded;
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

    // The following methods show a copy that is destroyed when the effect is over.

    /// <summary>Shows the copy next to the original in the tree, but at another position.</summary>
    public virtual Callback ShowAndDieAt(Vector2 position) => ShowAndDieAt(position, Node.Parent);

    /// <summary>Shows the copy on another node.</summary>
    public virtual Callback ShowAndDieAt(Stagenode parent) => ShowAndDieAt(parent.WorldPosition, parent);

    public virtual Callback ShowAndDieAt(Vector2 position, Stagenode? parent)
    {
        var copy = CopyTo(position, parent);
        Timer.Run(() => copy.IfAlive()?.Node.Destroy(), copy.GetLifetime() + DestroyDelay);
        Effector.Instance?.TriggerEffectInstantiateListeners(copy);
        return copy.Show();
    }

    /// <summary>Shows a copy that stays until the caller removes it, by calling the returned callback.</summary>
    public virtual Callback ShowAndAwaitDeathAt(Vector2 position)
    {
        var copy = CopyTo(position, Node.Parent);
        copy.Show();
        var removeCopy = new Callback();
        removeCopy.Then(() => copy.IfAlive()?.Node.Destroy());
        return removeCopy;
    }

    public virtual void AssignColorProfile(ColorProfile profile) => ColorProfileAssign.AssignAllComponents(Node, profile);

    /// <summary>How long the effect lasts, in seconds.</summary>
    public abstract float GetLifetime();

    internal abstract void OnStop();

    protected abstract void OnShow(Callback effectEnded);

    internal Effect Copy(Stagenode? parent)
    {
        var mold = Mold ?? throw new InvalidOperationException($"[{GetType().Name}] '{Node.Name}' has no mold for new copies");
        var copy = mold.Instantiate();
        if (parent != null) parent.Add(copy);
        else (Node.Scene ?? Stage.Scenes.Persistent).Add(copy);
        copy.Active = true;
        return copy.GetBelow<Effect>() ?? throw new InvalidOperationException($"[{GetType().Name}] The mold of '{Node.Name}' does not create an effect");
    }

    private Effect CopyTo(Vector2 position, Stagenode? parent)
    {
        var copy = Copy(parent);
        copy.Node.Scale = Node.Scale;
        copy.Node.WorldPosition = position;
        copy.Node.WorldRotation = Node.WorldRotation;
        return copy;
    }

    private IEnumerator WaitForEnd(Callback effectEnded)
    {
        yield return Wait.Seconds(GetLifetime());
        Showing = false;
        effectEnded.Call();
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

    protected override void OnShow(Callback effectEnded)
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

    protected override void OnShow(Callback effectEnded)
    {
        if (!Local)
            foreach (var graphic in Node.AllBelow<Graphic>()) graphic.CatchesInput = false;
        foreach (var animatable in GetAnimatables().ToArray()) effectEnded.LinkEventCalls(animatable.Play());
    }

    private IEnumerable<Animatable> GetAnimatables() => Local ? Node.GetAll<Animatable>() : Node.AllBelow<Animatable>(onlyActive: false);
}
