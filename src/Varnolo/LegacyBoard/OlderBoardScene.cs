/*
 * Decides whether the older board exists at all, and assembles it. Build puts the component on a
 * node, and once its services are resolved it calls Open only if the boardRebuild feature is off.
 * Open adds the backdrop and the tree from BuildBoard, which creates the parts, connects them
 * through events and then nests them in nodes. The board, sounds, displays and effects share one
 * animator and one stone pool, so they all follow the same steps.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Boards.Effects;
using Varnolo.Boards.Stones;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Scene;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.LegacyBoard;

/// <summary>The scene of the older board, behind the screens. It stays empty while the newer board is in use.</summary>
public sealed partial class OlderBoardScene : StageletServiceReceiver
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public static Stagenode Build() => new Stagenode("Older board") { new OlderBoardScene() }.Fill();

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        if (!Features.GetFeatureState("boardRebuild")) Open();
    }

    internal void Open() => Node.Add([new BoardBackdrop().Build(), BuildBoard()]);

    internal static Stagenode BuildBoard()
    {
        var pool = new StoneEntityAgentPool(StoneSet.All);
        var announcer = new AnnouncerHUDManager();
        var shaker = new Shaker();
        var boardGroup = new Group();
        var animator = new BoardAnimator(pool, announcer);
        var board = new Board(animator);
        // Say only queues the praise, so it appears after the steps that are already waiting.
        board.Flow.Encouragements.OnAnnounce += animator.Say;
        // Points are added when the announcer raises an announcement, not when the praise is
        // queued.
        announcer.OnAnnounce += announcement => board.Flow.Points.Add(announcement.Points);
        // This text skips the step queue: ShowTimeOut raises the event at once, even while other
        // steps are waiting.
        animator.OnTimeOut += () => announcer.ShowText(Phrases.BoardTimeOut);
        var wave = new Distortion();
        animator.EndGame.OnStandstill += wave.Play;
        OlderBoardSounds.AddTo(animator, pool);
        DistributionDisplay.AddTo(animator, pool);
        var hud = new BoardHud(board, announcer, pool);
        var table = new Stagenode("Table")
        {
            boardGroup,
            hud.Header,
            new Stagenode("Shaken")
            {
                shaker,
                new Stagenode("Board") { animator, new EmptyRowDisplay(animator) },
                new Stagenode("Stones") { pool },
                new Stagenode("Effects") { new BoardEffects(animator, pool, shaker) },
            },
            new Stagenode("Wave") { wave },
            new EndGameVisualsDisplay(animator).Build(),
            hud.Displays,
            announcer.Build(),
        };

        // Games start on a page of a book. This one is always open and stays empty, because the board has its own place in the scene.
        var book = new Book();
        var page = new Page();
        book.DefaultPage = page;
        // The GameModeSet must get the same book and page objects that are placed in the tree
        // below it.
        return new("Games")
        {
            new GameModeSet { GameModeBook = book, GameModePage = page },
            new Stagenode("Book") { book, new Stagenode("Page") { page } },
            new Stagenode("Duel")
            {
                new Duel(),
                board,
                new BuffBoardManager(board),
                new BoardTracking(board.Flow),
                new TableTop(table, boardGroup),
                table,
            },
        };
    }
}
