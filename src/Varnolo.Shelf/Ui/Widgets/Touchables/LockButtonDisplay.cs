using Stagix;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Lies over a button that opens at a level, and says at which.</summary>
internal sealed class LockButtonDisplay : Stagelet
{
    private const float Dimmed = .6f;

    /// <summary>A tap on the lock.</summary>
    public event Action? OnLockPress;

    public required Button Guarded { get; init; }

    /// <summary>On the button's node.</summary>
    public required Group CanvasGroup { get; init; }

    /// <summary>What lies over it, with the level.</summary>
    public required Stagenode LockButton { get; init; }
    public required Label LockLevel { get; init; }

    public void Lock(int levelRequired)
    {
        LockLevel.SetNumber(levelRequired);
        Show(isLocked: true);
    }

    public void Unlock() => Show(isLocked: false);

    public void OnTapLocked() => OnLockPress?.Invoke();

    private void Show(bool isLocked)
    {
        LockButton.Active = isLocked;
        Guarded.IsInteractable = !isLocked;
        CanvasGroup.Alpha = isLocked ? Dimmed : 1;
    }
}
