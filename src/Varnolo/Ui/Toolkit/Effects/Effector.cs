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

    // How long copies are kept after the end of the effect, in seconds.
    private const float DestroyDelay = .05f;

    private static Effector? _instance;
    private readonly List<EffectInstantiateListener> _listeners = [];

    /// <summary>The most recently created instance, if it is on the stage.</summary>
    public static Effector? Instance => _instance.OnStage();

    public void AddEffectInstantiateListener(EffectInstantiateListener listener) => _listeners.AddUnique(listener);

    public void RemoveEffectInstantiateListener(EffectInstantiateListener listener) => _listeners.Remove(listener);

    /// <summary>Notifies the listeners of a new copy. Also called by effects that copy themselves.</summary>
    public void TriggerEffectInstantiateListeners(Effect effect)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnEffectInstantiate(effect);
    }

    /// <summary>Shows a copy below the effector's own node.</summary>
    public Callback ShowEffectAt(Effect effect, Vector2 position) => ShowCopy(effect.Copy(Node), position);

    /// <summary>Shows a copy beside another node, so that the two are drawn in the same part of the screen.</summary>
    public Callback ShowEffectAt(Effect effect, Stagenode sibling, Vector2 position) => ShowCopy(effect.Copy(sibling.Parent), position);

    protected override void Awake() => _instance = this;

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
