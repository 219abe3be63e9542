using Stagix;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>A menu object that can be tapped, whether it is active or not.</summary>
public class MenuTouchable(bool isActive = false) : MenuObject(isActive), ITouchable, IPointerClick
{
    private ITouchAction[] _touchActions = [];

    public event Action? ButtonAction;

    public void OnPointerClick(Pointer pointer) => Touch();

    public virtual void Touch()
    {
        ButtonAction?.Invoke();
        foreach (var action in _touchActions) action.OnTouchAction();
    }

    protected override void Awake()
    {
        base.Awake();
        _touchActions = FindOthers<ITouchAction>();
    }
}

/// <summary>A touchable that can be locked. Other components on its node, such as a padlock, show whether it is.</summary>
public abstract class LockableTouchable : MenuTouchable, ILockable
{
    private ILockable[] _lockableComponents = [];

    public bool IsLocked { get; private set; }

    public virtual void Lock(bool locked)
    {
        if (IsLocked == locked) return;
        IsLocked = locked;
        foreach (var component in _lockableComponents) component.Lock(locked);
    }

    protected override void Awake()
    {
        base.Awake();
        _lockableComponents = FindOthers<ILockable>();
    }
}
