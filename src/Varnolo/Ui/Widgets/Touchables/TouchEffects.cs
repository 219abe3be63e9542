/*
 * Plays its sound when a MenuTouchable on its node is touched, after ButtonAction.
 */
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets.Touchables;

public sealed class TouchSound : Stagelet, ITouchAction
{
    public required Noise Sound { get; init; }

    public void OnTouchAction() => Sound.Play();
}
