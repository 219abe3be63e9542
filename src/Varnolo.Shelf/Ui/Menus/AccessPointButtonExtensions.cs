using System.Runtime.CompilerServices;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

internal static class AccessPointButtonExtensions
{
    private static readonly ConditionalWeakTable<AccessPointButton, PopupMenu[]> Popups = [];

    extension(AccessPointButton button)
    {
        /// <summary>All popups that belong to the shortcut.</summary>
        public PopupMenu[] AssociatedViews
        {
            get => Popups.TryGetValue(button, out var popups) ? popups : [];
            set => Popups.AddOrUpdate(button, value);
        }

        /// <summary>Returns whether a popup is one of the associated views.</summary>
        public bool AssociatePopupView(PopupMenu key) => button.AssociatedViews.Contains(key);
    }
}
