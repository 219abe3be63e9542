using Stagix;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>An option in a group in which at most one can be selected.</summary>
public sealed class SelectableDisplay : Stagelet, IPointerClick
{
    /// <summary>What the option stands for, such as an item. The component must be on the same node.</summary>
    public interface Selectable
    {
        /// <summary>Called when the player has selected the option.</summary>
        void OnSelect();

        /// <summary>Whether the player can select the option now.</summary>
        bool IsSelectable();

        /// <summary>Called to redraw the option after it was selected or deselected.</summary>
        void OnDisplaySelect();
    }

    public required Stagenode SelectionGroup { get; init; }

    /// <summary>Played when the option is selected. Without a <see cref="DeselectClip"/>, it is played backwards when the option is deselected.</summary>
    public Clip? SelectClip { get; init; }

    public Clip? DeselectClip { get; init; }

    public bool Selected { get; internal set; }

    private Selectable? Target => Node.Get<Selectable>();

    public static SelectableDisplay? GetSelected(Stagenode parent) => parent.AllBelow<SelectableDisplay>().FirstOrDefault(static display => display.Selected);

    public static T? GetSelected<T>(Stagenode parent) where T : class => GetSelected(parent)?.Node.Get<T>();

    public void OnPointerClick(Pointer pointer)
    {
        if (Target?.IsSelectable() == true) Select();
    }

    /// <summary>
    /// Selects this option instead of the previous one in the group. If it is already selected, only plays the animations for deselecting and selecting it.
    /// </summary>
    /// <param name="notifySelectable">Whether to call <see cref="Selectable.OnSelect"/>. False if the player has chosen the option earlier.</param>
    public void Select(bool notifySelectable = true)
    {
        if (Selected) DisplaySelected(false);
        else
        {
            var previous = GetSelected(SelectionGroup);
            previous?.Selected = false;
            Selected = true;
            if (notifySelectable) Target?.OnSelect();
            previous?.DisplaySelected(false);
        }
        DisplaySelected(true);
    }

    /// <summary>Plays the animation for being selected or deselected, and has the option redrawn.</summary>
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
