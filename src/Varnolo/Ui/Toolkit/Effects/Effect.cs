using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Sound;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>A short flourish. Showing it answers a handle that fires when its time is over.</summary>
public abstract class Effect : Stagelet
{
    // Particles and sounds may last a little longer than told.
    private const float Farewell = 1;

    /// <summary>Whether a composite effect above shows it too.</summary>
    public bool Inherit { get; set; } = true;

    /// <summary>Builds another one, for effects that are shown in several places at once.</summary>
    public Stagemold? Mold { get; init; }

    public bool Showing { get; internal set; }

    /// <summary>Shows all of them; the answer fires with the one that lasts longest. Null when none lasts.</summary>
    public static Callback? PlaySet(IEnumerable<Effect> effects)
    {
        var result = default(Callback);
        var longest = 0f;
        foreach (var effect in effects)
        {
            var handle = effect.Show();
            var lifetime = effect.GetLifetime();
            if (lifetime > longest)
            {
                result = handle;
                longest = lifetime;
            }
        }
        return result;
    }

    public Callback Show()
    {
        var handle = new Callback();
        Node.Active = true;
        Showing = true;
        OnShow(handle);
        Node.Get<NoiseEffect>()?.Play();
        var lasting = StartRoutine(Last(handle));
        if (lasting.IsDone)
        {
            Showing = false;
            handle.BecomeInstant();
        }
        else lasting.Ended += _ => handle.Settle();
        return handle;
    }

    /// <summary>Ends what is to be seen. The handle still fires in its time.</summary>
    public void Stop()
    {
        Showing = false;
        OnStop();
    }

    /// <param name="position">In the world.</param>
    public virtual Callback ShowAt(Vector2 position)
    {
        Node.WorldPosition = position;
        return Show();
    }

    /// <summary>Shows a copy that goes by itself.</summary>
    public virtual Callback ShowAndDieAt(Vector2 position) => ShowAndDieAt(position, Node.Parent);

    public virtual Callback ShowAndDieAt(Stagenode parent) => ShowAndDieAt(parent.WorldPosition, parent);

    public virtual Callback ShowAndDieAt(Vector2 position, Stagenode? parent)
    {
        var copy = CopyTo(position, parent);
        Timer.Run(() => copy.Live()?.Node.Destroy(), copy.GetLifetime() + Farewell);
        Effector.Instance?.TriggerEffectInstantiateListeners(copy);
        return copy.Show();
    }

    /// <summary>Shows a copy that stays until the answer is called.</summary>
    public virtual Callback ShowAndAwaitDeathAt(Vector2 position)
    {
        var copy = CopyTo(position, Node.Parent);
        copy.Show();
        var handle = new Callback();
        handle.Then(() => copy.Live()?.Node.Destroy());
        return handle;
    }

    public virtual void AssignColorProfile(ColorProfile profile) => ColorProfileAssign.AssignAllComponents(Node, profile);

    /// <summary>In seconds.</summary>
    public abstract float GetLifetime();

    internal abstract void OnStop();

    protected abstract void OnShow(Callback handle);

    internal Effect Copy(Stagenode? parent)
    {
        var mold = Mold ?? throw new InvalidOperationException($"[{GetType().Name}] '{Node.Name}' has no mold to make another one");
        var copy = mold.Instantiate();
        if (parent != null) parent.Add(copy);
        else (Node.Scene ?? Stage.Scenes.Persistent).Add(copy);
        copy.Active = true;
        return copy.GetBelow<Effect>() ?? throw new InvalidOperationException($"[{GetType().Name}] The mold of '{Node.Name}' makes no effect");
    }

    private Effect CopyTo(Vector2 position, Stagenode? parent)
    {
        var copy = Copy(parent);
        copy.Node.Scale = Node.Scale;
        copy.Node.WorldPosition = position;
        copy.Node.WorldRotation = Node.WorldRotation;
        return copy;
    }

    private IEnumerator Last(Callback handle)
    {
        yield return Wait.Seconds(GetLifetime());
        Showing = false;
        handle.Call();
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

    protected override void OnShow(Callback handle)
    {
        foreach (var system in Systems) system.Play();
    }

    protected override void OnDisable() => Stop();

    private IEnumerable<ParticleSystem> Systems => Node.AllBelow<ParticleSystem>();
}

/// <summary>Plays the animatables on its node and below it.</summary>
public sealed class AnimationEffect : Effect
{
    /// <summary>Only those on the node itself, and everything goes on catching taps.</summary>
    public bool Local { get; init; }

    public override float GetLifetime() => GetAnimatables().Select(static animatable => animatable.AnimationClip?.Duration ?? 0).DefaultIfEmpty().Max();

    internal override void OnStop() { }

    protected override void OnShow(Callback handle)
    {
        if (!Local)
            foreach (var graphic in Node.AllBelow<Graphic>()) graphic.CatchesInput = false;
        foreach (var animatable in GetAnimatables().ToArray()) handle.LinkEventCalls(animatable.Play());
    }

    private IEnumerable<Animatable> GetAnimatables() => Local ? Node.GetAll<Animatable>() : Node.AllBelow<Animatable>(onlyActive: false);
}
