using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Chests;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>A note for an empty page that says what the player can get, and where.</summary>
static class LockedNote
{
    private static int FirstBossWithBoosts
    {
        get
        {
            Chest[] chestsWithBoosts = [.. ChestConfig.Instance.GetChestsOfType("boss").Where(static chest => chest.MaxRandomBoosts > 0)];
            for (var level = 1; level <= SagaProgression.LastLevel; level++)
                if (Saga.IsBoss(level) && Array.Exists(chestsWithBoosts, chest => chest.HasLevel(level))) return level;
            // The tables contain no such chest, so name the first boss.
            return Road.Levels;
        }
    }

    public static Stagenode Build(CombinedText headline, CombinedText text, MainButton? main = null) =>
        new PopupFrame(headline) { Hero = GemArt.Lock, Body = [new Paragraph(text)], Main = main };

    public static Stagenode BuildForBoosts(MainButton? main = null) =>
        Build(Phrases.InventoryNoBoosts, Phrases.InventoryNoBoostsText(FirstBossWithBoosts), main);
}
