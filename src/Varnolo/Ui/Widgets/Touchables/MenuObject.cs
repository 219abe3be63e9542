using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Changes with the active state of the menu object on its node.</summary>
internal interface IActivatable { void Activate(bool isActive); }

/// <summary>Runs whenever the node comes back while its menu object is active.</summary>
internal interface IEnableAction { void OnEnableAction(); }

/// <summary>Answers a tap.</summary>
internal interface ITouchable { void Touch(); }

/// <summary>Follows a tap: a sound, a motion.</summary>
internal interface ITouchAction { void OnTouchAction(); }

/// <summary>Changes when its button is locked or unlocked.</summary>
public interface ILockable { void Lock(bool locked); }

/// <summary>
/// A part of a menu that is active or not. How that looks and sounds is the matter of other components on its node,
/// which it tells.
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

    /// <summary>The other components of this kind on the node.</summary>
    private protected T[] FindOthers<T>() where T : class => [.. Search.GetAll<T>(Node).Where(component => component != this)];
}
