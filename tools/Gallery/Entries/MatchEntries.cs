/*
 * Sets up matches with chosen stones and brings them to a particular moment. An entry's builder
 * makes the scene, from Build for a lone board or BuildGame for the board within the game's menus.
 * Its Play action then drives the host, and the helpers that do so all go through Begin first,
 * since they look up views that exist only once the board has loaded. After that they tap, move
 * the pointer or start an animation, and run the simulated clock up to the wanted moment.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Match.Engine;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.Stars;
using Varnolo.Ui.Navigation;

namespace Gallery;

/// <summary>Moments of a match that normally pass too quickly to examine. When shown in a window, the match can be continued from there.</summary>
static class MatchEntries
{
    /// <summary>
    /// The stone lists go round the board: slots 0 to 5 are the player's pits, 6 the player's
    /// store, 7 to 12 the opponent's pits and 13 the opponent's store. Each layout is made for the
    /// pit that is tapped. In "capture", the single stone of pit 0 ends in the empty pit 1; in
    /// "victory", pit 5 raises the store from 14 to 15; in "refused", slot 9 is on the opponent's
    /// side. Changing a number can therefore lose the moment that the description promises.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("match", "the first turn of a match", () => Build(4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0)) { Play = Begin },
        new("sow", "stones being sown", () => Build(4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8)) { Play = host => Sow(host, 1, .85f) },
        new("capture", "captured stones between their pits and the store", () => Build(1, 0, 6, 3, 5, 1, 11, 3, 7, 1, 4, 6, 2, 8))
        {
            Play = host => Sow(host, 0, 1.2f),
        },
        new("victory", "the board at the end of a won round", () => Build(4, 7, 2, 3, 5, 1, 14, 3, 7, 0, 4, 5, 2, 8)) { Play = host => Sow(host, 5, 1.9f) },
        new("empty-side", "a round lost because the player's own side is empty", () => Build(0, 0, 0, 0, 0, 1, 8, 3, 7, 0, 4, 5, 2, 11))
        {
            Play = host => Sow(host, 5, 2),
        },
        new("empty-side-end", "the same with its banner", () => Build(0, 0, 0, 0, 0, 1, 8, 3, 7, 0, 4, 5, 2, 11)) { Play = host => Sow(host, 5, 4.4f) },
        new("refused", "a tap on a pit that can't be played", () => Build(4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0)) { Play = host => Sow(host, 9, .12f) },
        new("boosts", "the match with everything around the board", BuildGame) { Play = Begin },
        new("boosts-wide", "the same on a sideways board", BuildGame) { Play = Begin, Window = (1920, 1080) },
        new("sow-turned", "the window becomes wide while stones are flying", () => Build(4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = host => { Sow(host, 1, .85f); host.Stage.View.Resize(1920, 1080); host.Step(); },
        },
        new("boost-chosen", "a boost is selected, and the pointer is over a pit", BuildGame) { Play = static host => SelectBoost(host, 0, 9) },
        new("boost-theirs", "the opponent is about to use a boost", BuildGame) { Play = PlayOpponentBoost },
        new("star-bar", "a level with its star bar, with two stars won", () => Build(4, 7, 2, 3, 5, 1, 14, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = host => ShowStars(host, 150),
        },
        new("star-bar-full", "the star bar with more than three stars", () => Build(4, 7, 2, 3, 5, 1, 14, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = host => ShowStars(host, 262),
        },
        new("marble", "the night marble board, with pearls and stars", () => Build("Marble", "Pearl", "Night", 4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = Begin,
        },
        new("toy", "the painted toy board, with candy and pebbles", () => Build("Toy", "Candy", "Pebble", 4, 7, 2, 3, 5, 1, 9, 3, 7, 0, 4, 5, 2, 8))
        {
            Play = Begin,
        },
    ];

    /// <summary>
    /// Picks the default skins. Calls that begin with a number come here, and calls that begin with
    /// three strings go to the overload below.
    /// </summary>
    internal static IEnumerable<Stagenode> Build(params int[] stones) => Build("Wood", "Glass", "Glass", stones);

    private static IEnumerable<Stagenode> Build(string board, string playerStones, string opponentStones, params int[] stones)
    {
        var parameters = LoneMatch.CreateParameters();
        parameters.BoardSkin = board;
        parameters.PlayerStoneSkin = playerStones;
        parameters.OpponentStoneSkin = opponentStones;
        // Only the first round gets these stones; the other round parameters stay as
        // CreateParameters made them.
        parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout(stones);
        return [LoneMatch.Build(parameters)];
    }

    private static IEnumerable<Stagenode> BuildGame()
    {
        // The options are static, so they are set before Game.Build runs, and they stay set after
        // this method returns.
        GameOptions.Current = new(GameMenu.Board);
        return [Game.Build(), new("Match") { new LoneMatch(LoneMatch.CreateParameters(), AwaitMenus) }];

        // LoneMatch receives this as a callback. It checks for the main scene every 10
        // milliseconds of real time, not simulated time, and opens the screens only once the scene
        // is there.
        static async Task AwaitMenus()
        {
            while (Stage.Current.Scenes.Find(MainScene.BuildIndex) == null) await Task.Delay(10);
            await MainScene.StartScreens();
        }
    }

    /// <summary>
    /// The boost is an index among the player's touchable boosts, and ElementAt throws if there are
    /// fewer. The slot is only pointed at: the pointer moves there after the tap without pressing,
    /// so the boost stays selected and isn't used.
    /// </summary>
    private static void SelectBoost(HeadlessHost host, int boost, int slot)
    {
        Begin(host);
        host.Tap(host.Stage.Scenes.FindFirst<PlayerBoostView>()!.Node.AllBelow<BoostTouchable>().ElementAt(boost).Node);
        host.Stage.Input.Move(host.Stage.Scenes.FindFirst<BoardSkin>()!.GetSlotAgent(slot).Node.ToWorld(default));
        host.Run(.6f);
    }

    private static void PlayOpponentBoost(HeadlessHost host)
    {
        Begin(host);
        // Plays the animation directly on the last of the opponent's boosts, without making a move
        // in the match, so the stones are not affected by this call.
        host.Stage.Scenes.FindFirst<LeftSideOpponentBoosts>()!.Node.AllBelow<BoostTouchable>().Last().PlayActivatedAnimation();
        host.Run(.3f);
    }

    private static void Begin(HeadlessHost host)
    {
        // Tables load on other threads, and the simulated clock doesn't wait for them.
        host.Await(() => host.Stage.Scenes.FindFirst<BoardSkin>() != null);
        // Four simulated seconds let the opening of the match pass before a helper taps anything.
        host.Run(4);
    }

    /// <summary>
    /// Adds a star bar to the board scene and goes through its life cycle by hand: Init, then
    /// EnterState, then UpdateState before each step. Content is read only after the first two
    /// calls.
    /// </summary>
    private static void ShowStars(HeadlessHost host, int points)
    {
        Begin(host);
        var view = new StarBarView();
        host.Stage.Scenes.Find(BoardScene.BuildIndex)!.Add(view);
        view.Init();
        view.EnterState();
        var bar = view.Content!.GetBelow<StarProgressionController>()!;
        // A made-up start of level 7, with no slots, is reported to the bar before FillTo, so that
        // it has a match to count points for.
        bar.OnMove(new(
            new(MoveType.StartMatch, new StartMatchMoveData { MatchParameters = new() { Metadata = new PvEMatchMetadata { SagaLevel = 7 } } }),
            new(Array.Empty<SlotData>())));
        bar.FillTo(points);
        // Steps frame by frame instead of calling Run, so that the view gets its update before
        // each of the 240 steps.
        for (var frame = 0; frame < 240; frame++)
        {
            view.UpdateState();
            host.Step();
        }
    }

    /// <summary>
    /// The seconds count from the tap, not from the start of the match. Zero stops right at the
    /// tap, which suits films that should contain the whole sow.
    /// </summary>
    internal static void Sow(HeadlessHost host, int pit, float seconds)
    {
        Begin(host);
        host.Tap(host.Stage.Scenes.FindFirst<BoardSkin>()!.GetSlotAgent(pit).Node);
        host.Run(seconds);
    }
}
