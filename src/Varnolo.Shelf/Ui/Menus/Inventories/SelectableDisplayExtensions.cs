using Stagix;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Further ways to select and deselect an option.</summary>
internal static class SelectableDisplayExtensions
{
    extension(SelectableDisplay)
    {
        /// <summary>Selects the option of a component, unless it is already selected.</summary>
        public static void Select<T>(T selectable, bool notifySelectables) where T : Stagelet, SelectableDisplay.Selectable
        {
            if (selectable.Node.Get<SelectableDisplay>() is { Selected: false } display) display.Select(notifySelectables);
        }
    }

    extension(SelectableDisplay display)
    {
        /// <summary>Selects the option, unless it can't be selected now.</summary>
        public void OnTapSelect()
        {
            if (display.Node.Get<SelectableDisplay.Selectable>()?.IsSelectable() == true) display.Select();
        }

        /// <summary>Shows the option as selected without notifying its component.</summary>
        public void VisualSelect() => display.Select(notifySelectable: false);

        /// <summary>Deselects the option if it is selected. Otherwise does nothing.</summary>
        public void Deselect()
        {
            if (display.Selected) display.Unselect();
        }

        /// <summary>Always plays the animation for deselecting, even if the option isn't selected. This resets its look.</summary>
        public void Unselect()
        {
            display.Selected = false;
            display.DisplaySelected(false);
        }
    }
}
