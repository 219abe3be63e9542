using System.Numerics;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Shows copies of effects anywhere in its scene, and notifies listeners of every copy.</summary>
internal sealed class Effector : Stagelet
{
    public interface EffectInstantiateListener { void OnEffectInstantiate(Effect effect); }

    private const float DestroyDelay = .05f;

    private static Effector? _instance;
    private readonly List<EffectInstantiateListener> _listeners = [];

    /// <summary>The most recently created instance, if it is on the stage.</summary>
    public static Effector? Instance => _instance.OnStage();

    public static Callback ShowEffect(Effect effect, Vector2 position) => RequiredInstance.ShowEffectAt(effect, position);

    public static Callback ShowEffect(Effect effect, Stagenode parent, Vector2 position) => RequiredInstance.ShowEffectAt(effect, parent, position);

    public void AddEffectInstantiateListener(EffectInstantiateListener listener) => _listeners.AddUnique(listener);

    public void RemoveEffectInstantiateListener(EffectInstantiateListener listener) => _listeners.Remove(listener);

    public void TriggerEffectInstantiateListeners(Effect effect)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnEffectInstantiate(effect);
    }

    public Callback ShowEffectAt(Effect effect, Vector2 position) => ShowCopy(effect.Copy(Node), position);

    /// <param name="parent">The copy is added beside this node.</param>
    public Callback ShowEffectAt(Effect effect, Stagenode parent, Vector2 position) => ShowCopy(effect.Copy(parent.Parent), position);

    protected override void Awake() => _instance = this;

    private static Effector RequiredInstance => Instance ?? throw new InvalidOperationException("[Effector] No effector on the stage");

    private Callback ShowCopy(Effect copy, Vector2 position)
    {
        var handle = copy.ShowAt(position);
        handle.WhenSettled(() => Timer.Run(() => copy.IfAlive()?.Node.Destroy(), DestroyDelay));
        TriggerEffectInstantiateListeners(copy);
        return handle;
    }
}

/// <summary>Marks the node under which a scene keeps its effects.</summary>
internal sealed class EffectManager : Stagelet;
