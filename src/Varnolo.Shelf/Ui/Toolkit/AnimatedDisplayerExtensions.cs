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
    }
}
