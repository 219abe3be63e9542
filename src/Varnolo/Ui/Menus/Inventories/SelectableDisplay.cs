using Stagix;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>An option in a group in which at most one can be selected.</summary>
public sealed class SelectableDisplay : Stagelet, IPointerClick
{
    /// <summary>The component that can be selected. It must be on the same node.</summary>
    public interface Selectable
    {
        /// <summary>Called when the option becomes selected, except through <see cref="VisualSelect"/>.</summary>
        void OnSelect();

        bool IsSelectable();

        /// <summary>Called when the option should show whether it is selected.</summary>
        void OnDisplaySelect();
    }

    public required Stagenode SelectionGroup { get; init; }

    /// <summary>Played when the option is selected. Without a <see cref="DeselectClip"/>, it is played backwards when the option is deselected.</summary>
    public Clip? SelectClip { get; init; }

    public Clip? DeselectClip { get; init; }

    public bool Selected { get; private set; }

    private Selectable? Target => Node.Get<Selectable>();

    public static SelectableDisplay? GetSelected(Stagenode parent) => parent.AllBelow<SelectableDisplay>().FirstOrDefault(static display => display.Selected);

    public static T? GetSelected<T>(Stagenode parent) where T : class => GetSelected(parent)?.Node.Get<T>();

    public static void Select<T>(T selectable, bool notifySelectables) where T : Stagelet, Selectable
    {
        if (selectable.Node.Get<SelectableDisplay>() is { Selected: false } display) display.Select(notifySelectables);
    }

    /// <summary>Called when the player taps the option.</summary>
    public void OnTapSelect()
    {
        if (Target?.IsSelectable() == true) Select();
    }

    public void OnPointerClick(Pointer pointer) => OnTapSelect();

    public void Select() => Select(notifySelectable: true);

    /// <summary>Selects the option without calling <see cref="Selectable.OnSelect"/>.</summary>
    public void VisualSelect() => Select(notifySelectable: false);

    /// <summary>Selects this option instead of the previous one in the group.</summary>
    public void Select(bool notifySelectable)
    {
        var wasSelected = Selected;
        var previous = GetSelected(SelectionGroup);
        if (previous != null) previous.Selected = false;
        Selected = true;
        if (!wasSelected && notifySelectable) Target?.OnSelect();
        previous?.DisplaySelected(false);
        DisplaySelected(true);
    }

    /// <summary>Deselects the option if it is selected.</summary>
    public void Deselect()
    {
        if (Selected) Unselect();
    }

    /// <summary>Deselects the option. Plays the animation even if it wasn't selected, which resets its look.</summary>
    public void Unselect()
    {
        Selected = false;
        DisplaySelected(false);
    }

    /// <summary>Only plays the animation for a state. <see cref="Selected"/> doesn't change.</summary>
    public void DisplaySelected(bool isSelected)
    {
        if (Node.Get<Animatable>() is { } animatable) Animate(animatable, isSelected);
        Target?.OnDisplaySelect();
    }

    private void Animate(Animatable animatable, bool isSelected)
    {
        if (isSelected) animatable.PlayForward(SelectClip);
        else if (DeselectClip != null) animatable.PlayForward(DeselectClip);
        else animatable.PlayReverse(SelectClip);
    }
}
