using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Notifies listeners whenever an effect is shown as a copy, for example so that they can slow the copy down.</summary>
internal sealed class Effector : Stagelet
{
    public interface EffectInstantiateListener { void OnEffectInstantiate(Effect effect); }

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

    protected override void Awake() => _instance = this;
}
