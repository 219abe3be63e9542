using Stagix;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Covers a button that unlocks at a level, and shows that level.</summary>
internal sealed class LockButtonDisplay : Stagelet
{
    private const float LockedAlpha = .6f;

    /// <summary>Raised when the lock is tapped.</summary>
    public event Action? OnLockPress;

    public required Button TargetButton { get; init; }

    /// <summary>Fades the button while it's locked.</summary>
    public required Group CanvasGroup { get; init; }

    /// <summary>The node that covers the button and contains the level.</summary>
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
        TargetButton.IsInteractable = !isLocked;
        CanvasGroup.Alpha = isLocked ? LockedAlpha : 1;
    }
}
