namespace Varnolo.Ui.Navigation;

internal static class UIServiceExtensions
{
    extension(UIService service)
    {
        /// <summary>Always false: popups are queued, so callers needn't wait for a transition.</summary>
        public bool IsPopupTransitioning => false;

        /// <summary>Whether menus can change now, and not only after the current transition.</summary>
        /// <param name="menu">Makes no difference, because a transition blocks all menus.</param>
        public bool CanGoToMenu(GameMenu menu) => service.CanChangeMenu;

        /// <summary>Whether menus on the left side can change now, and not only after the current transition.</summary>
        /// <param name="menu">Makes no difference, because a transition blocks all menus.</param>
        public bool CanGoToLeftSideMenu(LeftSideMenu menu) => service.CanChangeLeftSideMenu;
    }
}
