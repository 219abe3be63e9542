/*
 * Looks up the toggle button on its own node once in Init, which must run before the other
 * methods, and then copies the button's state to the picture whenever UpdateSelector is called.
 */
using Stagix;
using Varnolo.Ui.Toolkit.Buttons;

namespace Varnolo.Ui.Menus;

/// <summary>Highlights the tab on its node while it is selected.</summary>
internal sealed class TabSelector : Stagelet
{
    private ToggleButtonAnimatable _toggleButton = null!;

    /// <summary>The picture that marks the selected tab.</summary>
    public required Picture Selector { get; init; }
    public Color LockedColor { get; init; } = Color.White;
    public Color UnlockedColor { get; init; } = Color.White;

    public void Init()
    {
        _toggleButton = Node.Get<ToggleButtonAnimatable>() ?? throw new InvalidOperationException($"[TabSelector] '{Node.Name}' is not a tab");
        UpdateSelector();
    }

    public void UpdateSelector()
    {
        // The lock state only picks the tint; whether the picture shows depends on IsChosen alone.
        Selector.Color = _toggleButton.AnimatesUnlockedLook ? UnlockedColor : LockedColor;
        Selector.Node.Active = _toggleButton.IsChosen;
    }

    public void DeactivateSelector()
    {
        _toggleButton.Deactivate();
        Selector.Node.Active = false;
    }
}
