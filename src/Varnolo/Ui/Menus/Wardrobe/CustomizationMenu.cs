/*
 * Wraps the wardrobe in a page with a background and a title. Enabling the menu opens the
 * wardrobe, and disabling it first takes off pieces that were only tried on and saves the game.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The wardrobe as a separate menu, which is used if there is no collection. It also contains the stones.</summary>
internal sealed class CustomizationMenu : PlaceMenu
{
    /// <summary>
    /// With stones, the wardrobe gets a stone preview on its stage and an eleventh button after the
    /// ten for parts of the body.
    /// </summary>
    private readonly CustomizeDisplay _customizeDisplay = new(hasStones: true);

    public CustomizationMenu() => Content = new Stagenode("Customization")
    {
        BuildEvening(), _customizeDisplay.Build(),
        new Stagenode("Top")
        {
            new RtlLayout(),
            PagePart.TopRight(Grid.Top, Grid.At("Title", Grid.Margin, Grid.Top, 1000, 104, new Label(Phrases.PlaceStyle, Typography.Bold(FontSize.Action)))),
        }.Fill(),
    }.Fill();

    public override GameMenu ViewType => GameMenu.Customization;

    protected override void EnableView()
    {
        base.EnableView();
        _customizeDisplay.Open();
    }

    protected override void DisableView()
    {
        _customizeDisplay.OnLeavePage();
        base.DisableView();
    }
}
