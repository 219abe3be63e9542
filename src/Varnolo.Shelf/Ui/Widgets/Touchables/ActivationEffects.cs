/*
 * Turns calls through IActivatable, IEnableAction and ITouchAction into feedback: animator flags
 * and triggers, sounds or a changed text. The components hold only their settings and don't
 * remember earlier calls, so each call takes effect anew.
 */
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets.Touchables;

/// <summary>Sets an animator flag while the menu item is active.</summary>
internal sealed class ActivationAnimation : Stagelet, IActivatable
{
    public required Animator Animator { get; init; }
    public string ParameterName { get; init; } = "Activate";

    public void Activate(bool isActive)
    {
        // An empty name leaves the animator untouched.
        if (ParameterName.Length > 0) Animator.SetFlag(ParameterName, isActive);
    }
}

internal sealed class ActivationSound : Stagelet, IActivatable
{
    public Noise? ActivateSound { get; init; }
    public Noise? DeactivateSound { get; init; }

    /// <summary>
    /// Either sound can be missing, which keeps that direction silent. Repeating a call with the
    /// same state plays its sound again.
    /// </summary>
    public void Activate(bool isActive) => (isActive ? ActivateSound : DeactivateSound)?.Play();
}

internal sealed class ActivationTextChange : Stagelet, IActivatable
{
    public required Label Text { get; init; }
    public required CombinedText ActiveText { get; init; }
    public required CombinedText InactiveText { get; init; }

    /// <summary>
    /// Replaces the label's whole phrase, so a text that other code has set there is lost with the
    /// next call.
    /// </summary>
    public void Activate(bool isActive) => Text.Phrase = isActive ? ActiveText : InactiveText;
}

internal sealed class EnableAnimation : Stagelet, IEnableAction
{
    public required Animator Animator { get; init; }
    public string TriggerName { get; init; } = "Enable";

    /// <summary>
    /// Unlike the flag in ActivationAnimation, a trigger carries no state, so nothing here tells
    /// the animator when to go back.
    /// </summary>
    public void OnEnableAction() => Animator.SetTrigger(TriggerName);
}

internal sealed class EnableSound : Stagelet, IEnableAction
{
    public required Noise Sound { get; init; }

    public void OnEnableAction() => Sound.Play();
}

internal sealed class TouchAnimation : Stagelet, ITouchAction
{
    public required Animator Animator { get; init; }
    public string TriggerName { get; init; } = "Touch";

    public void OnTouchAction() => Animator.SetTrigger(TriggerName);
}
