namespace Varnolo.Ui.Navigation;

internal static class UIServiceExtensions
{
    extension(UIService service)
    {
        /// <summary>Always false: popups are queued, so callers needn't wait for a transition.</summary>
        public bool IsPopupTransitioning => false;
    }
}
