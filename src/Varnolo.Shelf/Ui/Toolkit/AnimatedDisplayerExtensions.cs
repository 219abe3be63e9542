namespace Varnolo.Ui.Toolkit;

internal static class AnimatedDisplayerExtensions
{
    extension(AnimatedDisplayer displayer)
    {
        /// <summary>Shows or hides the node, with or without an animation.</summary>
        public Callback Display(bool active, bool animated)
        {
            if (animated) return displayer.Display(active);
            displayer.SetDisplay(active);
            return Callback.Instant;
        }

        /// <summary>Calls <see cref="Show"/> or <see cref="Hide"/>.</summary>
        public Callback Display(bool active) => active ? displayer.Show() : displayer.Hide();

        /// <summary>Calls <see cref="SetShow"/> or <see cref="SetHide"/>.</summary>
        public void SetDisplay(bool active)
        {
            if (active) displayer.SetShow();
            else displayer.SetHide();
        }
    }
}
