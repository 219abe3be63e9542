/*
 * Leads the game up to the instant at which an animation starts and stops there, so that the saved
 * frames contain the animation from its beginning. Board films borrow Build and Sow from
 * MatchEntries, and map films borrow Map and Win from MapEntries. Films of the whole game go
 * through ChangeMenu or the local Win, which both visit the map first, let it settle, and trigger
 * the change as their last act. Some entries only build a scene and need no Play.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>The beginnings of animations, to be saved frame by frame with --film.</summary>
static class MomentEntries
{
    /// <summary>
    /// The stones decide what is filmed. Pit 3 holds three stones, which go to slots 4, 5 and 6, so
    /// the sow ends in the store; pit 5 holds one, which goes straight there. "home-film" runs 8
    /// seconds after the win so that the results are up before the map is opened.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("leap-film", "a single stone is sown into the store", static () => MatchEntries.Build(4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            // Zero seconds after the tap, so the flight of the stone is left for the film.
            Play = static host => MatchEntries.Sow(host, 5, 0),
        },
        new("sow-film", "a pit is sown", static () => MatchEntries.Build(4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = static host => MatchEntries.Sow(host, 1, 0),
        },
        new("extra-move-film", "a sow ends in the store", static () => MatchEntries.Build(4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = static host => MatchEntries.Sow(host, 3, 0),
        },
        new("capture-film", "a sow captures", static () => MatchEntries.Build(1, 0, 6, 3, 5, 1, 9, 3, 7, 1, 4, 6, 2, 8))
        {
            Play = static host => MatchEntries.Sow(host, 0, 0),
        },
        new("round-film", "a round is won, and the next one begins", static () => MatchEntries.Build(4, 7, 2, 3, 5, 1, 14, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = static host => MatchEntries.Sow(host, 5, .4f),
        },
        new("shop-film", "from the map to the shop", GameEntries.BuildGame) { Play = static host => ChangeMenu(host, GameMenu.Store) },
        new("boosts-film", "from the map to the boosts", GameEntries.BuildGame) { Play = static host => ChangeMenu(host, GameMenu.Inventory) },
        new("win-film", "from the last stone to the results", GameEntries.BuildGame) { Play = static host => Win(host, 12) },
        new("home-film", "from the results to the map", GameEntries.BuildGame)
        {
            Play = static host => { Win(host, 12); host.Run(8); Get<GameEvent>().OpenMapOrStartNextLevel(); },
        },
        new("home-alone-film", "the map after a win", static () => MapEntries.Map(27, wonLevel: MapEntries.Win(26, stars: 3))),
        new("home-superb-film", "the map after a brilliant win", static () => MapEntries.Map(27, wonLevel: MapEntries.Win(26, stars: 4))),
        new("chest-film", "a chest comes and opens", static () => ResultEntries.Open("boss", "ember")),
        new("piggy-film", "the piggy bank breaks", static () => PopupEntries.Screen(new PiggyBankBreakPopup(100, static () => { }).Build())),
        new("superb-film", "three stars melt into one", static () => ResultEntries.Victory(31, Rank.Superb)),
    ];

    /// <summary>
    /// The three seconds let the map's own entrance finish, or it would mix with the change of
    /// menu. Nothing runs after GoToMenu, so the transition is still ahead when this returns.
    /// </summary>
    private static void ChangeMenu(HeadlessHost host, GameMenu menu)
    {
        GameEntries.GoToMap(host, 12);
        host.Run(3);
        Get<UIService>().GoToMenu(menu);
    }

    /// <summary>
    /// Emits the victory signal instead of playing the match to its end. The level has to be
    /// started first, and nothing runs afterwards, so the way to the results is still to come.
    /// </summary>
    private static void Win(HeadlessHost host, int level)
    {
        GameEntries.GoToMap(host, level);
        host.Run(2);
        GameEntries.StartLevel(host, level);
        Get<ISignalService>().Emit(new VictorySignal { IsWin = true });
    }
}
