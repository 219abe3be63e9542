/*
 * Forwards OnTapOrb to the bar's Open, without conditions or state.
 */
namespace Varnolo.Ui.Results.Chests;

public static class OrbBarViewExtensions
{
    extension(OrbBarView bar)
    {
        public void OnTapOrb() => bar.Open();
    }
}
