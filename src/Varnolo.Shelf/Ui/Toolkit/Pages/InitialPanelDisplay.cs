using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Opens the first panel of a scene that needs the response of an analytics request.</summary>
/// <param name="initialPanelDelay">The time between the response and the panel's animation, in seconds.</param>
internal sealed class InitialPanelDisplay(float initialPanelDelay) : Stagelet
{
    /// <summary>Plays the animation on this node after the delay. The scene calls it when the response has arrived.</summary>
    public void OnAnalyticRequestCompleted() => Callback.After(initialPanelDelay).Then(() => Node.Get<Animatable>()?.Play());
}
