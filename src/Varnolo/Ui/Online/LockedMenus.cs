/*
 * Builds the whole page in the base constructor from an evening background and a note with a
 * button to the map. The derived menus supply just the text, made from the level of their mode,
 * and their menu type.
 */
using Stagix;
using Varnolo.Match.Online;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shown in place of an online mode that is still locked.</summary>
internal abstract class LockedMenu : PlaceMenu
{
    private protected LockedMenu(CombinedText text) => Content = new Stagenode("Locked")
    {
        BuildEvening(),
        LockedNote.Build(Phrases.LockedTitle, text, new MainButton(Phrases.ButtonToTheMap, GoToMap)),
    }.Fill();
}

internal sealed class PvPLockedMenu() : LockedMenu(Phrases.LockedDuels(OnlineModes.PvPLevel))
{
    public override GameMenu ViewType => GameMenu.PvPLocked;
}

internal sealed class PwFLockedMenu() : LockedMenu(Phrases.LockedFriends(OnlineModes.PwFLevel))
{
    public override GameMenu ViewType => GameMenu.PwFLocked;
}
