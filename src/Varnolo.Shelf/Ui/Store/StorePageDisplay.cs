using Stagix;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Store;

/// <summary>Opens the store page at the section where a currency is sold.</summary>
/// <param name="offerLayouts">The section for each currency.</param>
internal sealed class StorePageDisplay(ScrollView scroll, IReadOnlyDictionary<string, Stagenode> offerLayouts) : Stagelet
{
    /// <summary>Opens the page at a currency's section. Does nothing during a match, so that the player isn't taken out of it.</summary>
    public static void DisplayCurrency(Page storePage, string currency, GameModeManager game)
    {
        if (game.IsInGame) return;
        storePage.Show();
        storePage.Node.GetBelow<StorePageDisplay>()?.Display(currency);
    }

    public void Display(string currency)
    {
        if (offerLayouts.TryGetValue(currency, out var section)) StoreMenu.ScrollTo(scroll, section);
    }
}
