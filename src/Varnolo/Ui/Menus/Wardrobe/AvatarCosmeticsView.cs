/*
 * Ties the wardrobe to its collection tab: enabling the view opens it, and disabling the view
 * takes off pieces that were only tried on and saves the game. MenuOpened and MenuLeft can also be
 * called directly, and do nothing while the content is switched off.
 */
using Stagix;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The wardrobe as the first tab of the collection.</summary>
internal sealed class AvatarCosmeticsView : View, IView<CollectionView>
{
    private readonly CustomizeDisplay _customizeDisplay = new();

    public AvatarCosmeticsView() => Content = _customizeDisplay.Build();

    public CollectionView ViewType => CollectionView.Avatar;

    /// <summary>Paints the tiles of all pieces in advance.</summary>
    public Stagenode PaintAhead() => _customizeDisplay.PaintAhead();

    public void MenuOpened()
    {
        if (Content!.IsSwitchedOn()) _customizeDisplay.Open();
    }

    public void MenuLeft()
    {
        if (Content!.IsSwitchedOn()) _customizeDisplay.OnLeavePage();
    }

    protected override void EnableView()
    {
        base.EnableView();
        MenuOpened();
    }

    protected override void DisableView()
    {
        // Must run while the content is still switched on, or MenuLeft would skip the clean-up.
        MenuLeft();
        base.DisableView();
    }
}
