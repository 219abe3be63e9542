using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Ui.Toolkit.Effects;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>
/// Gives the nodes below it a clock of their own, which may run faster or
/// slower than the stage's. Animations and particles follow its scale.
/// </summary>
internal sealed class TimeControl : Stagelet, Timer.UpdateListener, Animatable.AnimatableAncestor, Effector.EffectInstantiateListener
{
    /// <summary>The controls that were set with <see cref="OverrideTimeControl"/>.</summary>
    private static readonly ConditionalWeakTable<Stagelet, TimeControl> Overrides = [];

    public float Scale { get; private set; } = 1;

    /// <summary>The time since the control started, in seconds.</summary>
    public double Time { get; private set; }

    public float DeltaTime => Stage.Clock.Delta * Scale;

    /// <summary>Returns the control set with <see cref="OverrideTimeControl"/>, otherwise the nearest one above the component.</summary>
    public static TimeControl? GetTimeControl(Stagelet target) => FindOverride(target) ?? target.GetComponentInParents<TimeControl>();

    internal static TimeControl? FindOverride(Stagelet target) => Overrides.TryGetValue(target, out var control) ? control.IfAlive() : null;

    /// <summary>Makes a component follow the clock of a control that isn't above it.</summary>
    public static void OverrideTimeControl(Stagelet target, TimeControl control) => Overrides.AddOrUpdate(target, control);

    /// <summary>Makes a component follow the nearest control above it again.</summary>
    public static void ClearTimeControl(Stagelet target) => Overrides.Remove(target);

    public void SetTimeScale(float scale)
    {
        Scale = scale;
        ApplyScaleTo(Node);
    }

    /// <summary>Applies the scale to a node and to everything below it that has no nearer control.</summary>
    internal void ApplyScaleTo(Stagenode node)
    {
        foreach (var player in SubjectsBelow<ClipPlayer>(node))
        {
            // An animatable sets the speed of its player itself.
            if (player.Node.Get<Animatable>() == null) player.Speed = Scale;
        }
        foreach (var animatable in SubjectsBelow<Animatable>(node)) animatable.OverrideSpeed = Scale;
        foreach (var particles in SubjectsBelow<ParticleSystem>(node)) particles.Speed = Scale;
    }

    void Timer.UpdateListener.OnUpdate() => Time += DeltaTime;

    void Animatable.AnimatableAncestor.OnAnimatableAttached(Animatable animatable) => animatable.OverrideSpeed = Scale;

    void Effector.EffectInstantiateListener.OnEffectInstantiate(Effect effect)
    {
        if (effect.GetComponentInParents<TimeControl>() == this) ApplyScaleTo(effect.Node);
    }

    protected override void Start()
    {
        Timer.AddUpdateListener(this);
        Effector.Instance?.AddEffectInstantiateListener(this);
    }

    protected override void OnDestroy()
    {
        Timer.RemoveUpdateListener(this);
        Effector.Instance?.RemoveEffectInstantiateListener(this);
    }

    internal IEnumerable<T> SubjectsBelow<T>(Stagenode node) where T : Stagelet =>
        node.AllBelow<T>().Where(subject => subject.GetComponentInParents<TimeControl>() == this);
}
