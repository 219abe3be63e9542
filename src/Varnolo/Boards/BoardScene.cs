/*
 * Builds the node tree of the match scene and connects its controllers by hand. Build creates them
 * as locals first, because the same instances go both into the tree and into the
 * BoardViewController, which initialises them. The board is constructed before the stone
 * controller and the effects that take it as an argument, so it reaches them only through
 * callbacks that are set afterwards. Build is an iterator, so nothing is created until its result
 * is enumerated, and each enumeration builds a new scene.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Effects;
using Varnolo.Boards.Stones;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Boards;

/// <summary>The scene in which matches are played: the board with its stones, effects and banners.</summary>
public static class BoardScene
{
    public const int BuildIndex = 4;

    /// <summary>
    /// Grows a turn panel from half to full size in .35 seconds. PlaysOnEnable starts it again
    /// whenever the panel becomes active.
    /// </summary>
    private static readonly Clip Pop = new(new ClipTrack(ClipProperty.Scale, Curve.Between(.5f, 1, .35f, Curve.Settle)));

    public static IEnumerable<Stagenode> Build()
    {
        var pool = new StoneEntityAgentPool(StoneSet.All);
        var board = new BoardController(BoardLook.All, pool);
        var stoneController = new StoneEntityAgentController(pool, board);
        // A callback rather than a value, so the board reads the current state each time it asks.
        board.AreStonesMoving = () => stoneController.IsBusy;
        var shakeController = new TransformShakeController();
        var effects = new VFXController(board, EffectMolds.All);
        // Slots have other places on a sideways board, so stones and effects under way can't
        // simply continue towards the old ones.
        board.Turned = () => { stoneController.Settle(); effects.EndEffects(); };
        // With a width of 250 around -372, this panel spans -497 to -247. The opponent's mirrors
        // it, and the round score between them spans -160 to 160, which leaves 87 units free on
        // either side.
        var playerTurn = BuildTurnPanel(Phrases.BoardYourTurn, -372, ColorScheme.Player);
        var opponentTurn = BuildTurnPanel(Phrases.BoardTheirTurn, 372, ColorScheme.Opponent);
        var turns = new MatchTurnsAnimation { TurnPanelPlayer = playerTurn, TurnPanelOpponent = opponentTurn };
        // Collected into an array once, so that the announcement controller and the tree below
        // share the same banner instances.
        AnnouncementView[] banners = [.. BannerMolds.Build(), BannerMolds.BuildExtraMoveBanner()];
        var announcements = new AnnouncementUIController(banners);
        var roundScore = new RoundScoreView(RoundMarkerMold.Mold)
        {
            ViewPanel = new("Rounds", Rect.Around(0, 676, 320, 48)) { new HorizontalGroup { Spacing = 12 } },
        };

        var boardGroup = new Group();
        var header = new MatchHeader();
        var curtain = new Curtain();
        // Only the board, stones and effects share a node with the shake controller. The header,
        // turn panels, round score and banners stay outside it.
        var match = new Stagenode("Match")
        {
            curtain,
            new Stagenode("Introduction") { new MatchIntroduction(header) },
            header.Build(),
            new Stagenode("Shaken")
            {
                new BoardScale(),
                shakeController,
                new Stagenode("Board") { board },
                new Stagenode("Stones") { pool, stoneController },
                new Stagenode("Effects") { effects },
            },
            new Stagenode("Turn") { new AboveBoard(AboveBoard.TagTop), turns, playerTurn, opponentTurn },
            new Stagenode("Round score") { new AboveBoard(AboveBoard.TagTop), roundScore, roundScore.ViewPanel },
            new Stagenode("Banners") { announcements, banners.Select(static banner => banner.Node) },
        };

        // BoardViewController sits on the root because its Start searches the nodes below its own
        // for the views in "Shown" and "Hidden".
        yield return new Stagenode("Board scene")
        {
            new BoardBackdrop().Build(),
            new Stagenode("Shown") { new ShowBoardView(curtain) { Board = boardGroup }, new ClipPlayer(), boardGroup, match },
            new Stagenode("Hidden") { new HideBoardView() },
            new Stagenode("Sounds") { new BoardGameSFX() },
            new BoardViewController
            {
                TransitionData = ViewTransitions.Default,
                BoardController = board,
                StoneEntityAgentController = stoneController,
                ShakeController = shakeController,
                VfxController = effects,
                AnnouncementUIController = announcements,
                MatchTurnsAnimation = turns,
                RoundScoreView = roundScore,
            },
        };
    }

    /// <summary>
    /// The node is named in English whatever the language of the label. The text area is 218 of 250
    /// wide, which leaves 16 on each side, and longer translations shrink to fit.
    /// </summary>
    internal static Stagenode BuildTurnPanel(CombinedText text, float x, ColorScheme colorScheme) => new(text.ToEnglish(), Rect.Around(x, 676, 250, 52))
    {
        new ClipPlayer(Pop) { PlaysOnEnable = true },
        new Picture(SlabArt.Slab(colorScheme, SlabArt.Pill, 6)),
        new Stagenode("Text", Rect.Around(0, 0, 218, 52)) { new Label(text, colorScheme.TextStyle(28)) { Fit = TextFit.Shrink } },
    };
}
