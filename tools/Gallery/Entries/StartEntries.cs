/*
 * Lists gallery entries for moments in which the player waits or is interrupted, and for the
 * game's icon and navigation bar. Most entries create their content in the build function. The
 * save choice and the link notice instead start from an empty screen and are opened by Play, which
 * Entry.Open calls once the screen is on a stage. Loading and Shade are the layers behind the
 * displays of a stopped start.
 */
using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Art;
using Varnolo.Save;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;

namespace Gallery;

/// <summary>The start of the game, the screens that interrupt it, and the navigation bar.</summary>
static class StartEntries
{
    public static readonly Entry[] All =
    [
        new("loading", "the loading screen", static () => PopupEntries.Screen(Loading(.4f))),
        new("start-update", "a version that is too old to run", static () => Stop(new ForceUpdateDisplay())),
        new("save-choice", "the choice between two saves that both contain something the other lacks", static () => PopupEntries.Screen(new Stagenode()), 1.5f)
        {
            // Both saves agree on level and stars, but neither covers the other: the first has 70
            // more gems (6770 against 6700) and the hat, the second has one more boost, the shoes
            // and the scarf. If one became a superset of the other, the entry would no longer show
            // a real choice.
            Play = static _ => SaveNotice.Ask(new(
                new(
                [
                    new(PossessionKind.Level, "", 250), new(PossessionKind.Stars, "", 613), new(PossessionKind.Gems, "gem", 6770),
                    new(PossessionKind.Boost, "boost_swap_item", 2), new(PossessionKind.Look, "hat", 1),
                ]),
                new(
                [
                    new(PossessionKind.Level, "", 250), new(PossessionKind.Stars, "", 613), new(PossessionKind.Gems, "gem", 6700),
                    new(PossessionKind.Boost, "boost_swap_item", 3), new(PossessionKind.Look, "shoes", 1), new(PossessionKind.Look, "scarf", 1),
                ]))),
        },
        new("start-offline", "a start that requires an internet connection but has none", static () => Stop(new NoInitialConnectionDisplay())),
        new("start-error", "a start that failed", static () => Stop(new ErrorDisplay())),
        new("crash", "the message after a crash", static () => new Announcement(
            Phrases.StartFailed, Phrases.CrashText, "", "/home/mira/.local/share/Varnolo/log.txt").Build(static () => { })),
        new("link", "the message for a link that no program on this machine opens", static () => PopupEntries.Screen(new Stagenode()), 1.5f)
        {
            Play = static _ => LinkNotice.Show(new("mailto:support@varnolo.example?subject=Varnolo")),
        },
        new("exit", "the question before leaving the game", static () => PopupEntries.Screen(Shade(), new ExitAppPopup().Content!)),
        new("pause", "the pause menu of a match", static () => PopupEntries.Screen(new BoardMenu().Content!), .5f)
        {
            // The toggle looks for the Pause among the scenes of the stage, so it can only run
            // after the menu's content is shown, not while it is being built.
            Play = static host => host.Stage.Scenes.FindFirst<Pause>()!.ToggleDropDownMenu(),
        },
        new("icon", "the game's icon in the taskbar, large and small", static () => PopupEntries.Screen(
            Grid.At("Large", 284, 500, 512, 512, new Picture(GameIcon.Image)), Grid.At("Small", 508, 1100, 64, 64, new Picture(GameIcon.Image)),
            Grid.At("Offline", 508, 1300, 96, 96, new Picture(MenuIcons.Offline)), Grid.At("Online", 308, 1300, 96, 96, new Picture(MenuIcons.Online)))),
        new("navigation", "the bar below every menu", Navigation),
    ];

    /// <summary>
    /// The layers go from back to front: the loading screen at zero progress, the shade over it,
    /// then the frame of the display.
    /// </summary>
    private static IEnumerable<Stagenode> Stop(StartScreenDisplay display) => PopupEntries.Screen(Loading(0), Shade(), display.BuildFrame());

    private static Stagenode Loading(float progress) => new Stagenode("Loading") { new LoadingScreen { Progress = progress } }.Fill();

    private static Stagenode Shade() => new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade) };

    private static IEnumerable<Stagenode> Navigation()
    {
        var bar = new NavigationBar();
        // The predicate holds for every menu but Customization, so the bar appears with one place
        // treated differently from the others.
        bar.ArrangePlaces(static menu => menu != GameMenu.Customization);
        return PopupEntries.Screen(bar.Content!);
    }
}
