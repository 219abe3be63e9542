using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

internal static class NavigationButtonExtensions
{
    extension(INavigationButton button)
    {
        /// <summary>Returns whether the button is highlighted while this menu is open.</summary>
        public bool AssociateView(GameMenu key) => PlaceOrder.AreInSamePlace(key, button.ViewMenu);

        /// <summary>Returns whether the button can open this popup.</summary>
        public bool AssociateView(PopupMenu key) => button is HybridNavigationButton hybrid && key == hybrid.LockedViewPopup;

        /// <summary>Makes taps on the button open its menu or popup through the bar.</summary>
        public void InitializeButton(NavigationBar controller) => button.ConnectTo(controller);

        /// <summary>Shows that the button's menu contains something new. Hybrid buttons have no badge for this.</summary>
        public void ShowCallToActionIcon() => (button as NavigationButton)?.AnnounceNews();
    }
}
