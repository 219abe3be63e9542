using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Does what a tap is for, such as opening a menu.</summary>
internal interface ITouchable { void Touch(); }

/// <summary>Accompanies a tap that an <see cref="ITouchable"/> handles, for example with a sound.</summary>
internal interface ITouchAction { void OnTouchAction(); }

/// <summary>Can be active or inactive, for example highlighted while its menu is open.</summary>
internal interface IActivatable { void Activate(bool isActive); }

/// <summary>Accompanies the appearance of an active <see cref="MenuObject"/>, for example with an animation.</summary>
internal interface IEnableAction { void OnEnableAction(); }

/// <summary>Can be locked, for example until the player reaches a level.</summary>
public interface ILockable { void Lock(bool locked); }

/// <summary>A part of a menu that is active or inactive. The other components on its node, which it notifies, define how that looks and sounds.</summary>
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
