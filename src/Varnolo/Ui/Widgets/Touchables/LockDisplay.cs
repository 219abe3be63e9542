using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>The lock on a place of a map.</summary>
public sealed class LockDisplay : Stagelet
{
    private const float SecondsToUnlock = 1.2f;

    public required Stagenode LockPanel { get; init; }
    public required Effect UnlockEffect { get; init; }

    /// <summary>Says that it is still locked.</summary>
    public Animatable? ShowLockedAnimatable { get; init; }

    public void SetLocked(bool locked)
    {
        LockPanel.Active = locked;
        if (locked) ShowLockedAnimatable?.SetFirstFrame();
    }

    public void ShowLocked() => ShowLockedAnimatable?.Play();

    /// <summary>Fires when whatever was locked may show itself, however long the effect goes on.</summary>
    public Callback Unlock()
    {
        UnlockEffect.Show();
        return Callback.After(SecondsToUnlock);
    }
}
