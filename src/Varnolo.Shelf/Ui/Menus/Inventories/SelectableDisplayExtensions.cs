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
        /// <summary>Deselects the option if it is selected.</summary>
        public void Deselect()
        {
            if (display.Selected) display.Unselect();
        }

        /// <summary>Deselects the option. Plays the animation even if it wasn't selected, which resets its look.</summary>
        public void Unselect()
        {
            display.Selected = false;
            display.DisplaySelected(false);
        }
    }
}
