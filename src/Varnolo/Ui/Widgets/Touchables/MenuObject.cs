using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Notified when the menu object on its node becomes active or inactive.</summary>
internal interface IActivatable { void Activate(bool isActive); }

/// <summary>Runs whenever the node is enabled while its menu object is active.</summary>
internal interface IEnableAction { void OnEnableAction(); }

/// <summary>Handles taps.</summary>
internal interface ITouchable { void Touch(); }

/// <summary>Reacts to a tap, for example with a sound or an animation.</summary>
internal interface ITouchAction { void OnTouchAction(); }

/// <summary>Notified when its button is locked or unlocked.</summary>
public interface ILockable { void Lock(bool locked); }

/// <summary>
/// A part of a menu that is active or inactive. It notifies the other
/// components on its node, which define how that looks and sounds.
/// </summary>
public class MenuObject : StageletServiceReceiver, IActivatable
{
    private IEnableAction[] _enableActions = [];
    private IActivatable[] _activatableComponents = [];

    public MenuObject(bool isActive = false) => IsActive = isActive;

    public bool IsActive { get; private set; }

    public virtual void Activate(bool isActive)
    {
        if (IsActive == isActive) return;
        IsActive = isActive;
        foreach (var component in _activatableComponents) component.Activate(isActive);
    }

    protected override void Awake()
    {
        base.Awake();
        _enableActions = FindOthers<IEnableAction>();
        _activatableComponents = FindOthers<IActivatable>();
    }

    protected override void OnEnable()
    {
        if (!IsActive) return;
        foreach (var action in _enableActions) action.OnEnableAction();
    }

    /// <summary>Returns the other components of this type on the node.</summary>
    private protected T[] FindOthers<T>() where T : class => [.. Search.GetAll<T>(Node).Where(component => component != this)];
}
