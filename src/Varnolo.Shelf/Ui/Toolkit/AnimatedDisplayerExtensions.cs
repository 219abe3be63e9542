namespace Varnolo.Ui.Toolkit;

internal static class AnimatedDisplayerExtensions
{
    extension(AnimatedDisplayer displayer)
    {
        /// <summary>Shows the node with an animation, which replaces one that is playing.</summary>
        public Callback ShowAnimated() => displayer.ChangeAnimated(show: true);

        /// <summary>Hides the node with an animation, which replaces one that is playing.</summary>
        public Callback HideAnimated() => displayer.ChangeAnimated(show: false);

        /// <summary>Shows the node without an animation.</summary>
        public void SetShow() => displayer.ChangeInstantly(show: true);

        /// <summary>Hides the node without an animation.</summary>
        public void SetHide() => displayer.ChangeInstantly(show: false);

        /// <summary>Shows or hides the node, with or without an animation.</summary>
        public Callback Display(bool active, bool animated)
        {
            if (animated) return displayer.Display(active);
            displayer.SetDisplay(active);
            return Callback.Instant;
        }

        /// <summary>Shows or hides the node with an animation, unless another one is playing.</summary>
        public Callback Display(bool active) => active ? displayer.Show() : displayer.Hide();

        /// <summary>Shows or hides the node without an animation.</summary>
        public void SetDisplay(bool active)
        {
            if (active) displayer.SetShow();
            else displayer.SetHide();
        }
    }
}
