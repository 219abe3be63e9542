using Stagix;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Stones;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Scene;
using Varnolo.LegacyBoard.Tutorials;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.LegacyBoard;

/// <summary>The place of the older board, behind the screens. It stays empty as long as the newer one plays.</summary>
public sealed partial class OlderBoardScene : StageletServiceReceiver
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public static Stagenode Build() => new Stagenode("Older board") { new OlderBoardScene() }.Fill();

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        if (!Features.GetFeatureState("boardRebuild")) Open();
    }

    internal void Open() => Node.Add(BuildBoard());

    internal static Stagenode BuildBoard()
    {
        var pool = new StoneEntityAgentPool(StoneSet.All);
        AnnouncementView[] banners = [.. BannerMolds.Build().Where(static banner => banner.AnnouncementType is AnnouncementType.Capture or AnnouncementType.Tiebreaker)];
        var show = new BoardShow(pool, banners);
        var board = new Board(show);
        var praise = BannerMolds.BuildBanner(AnnouncementType.ExtraMove, Phrases.BoardExtraMove, BannerArt.Round);
        board.Flow.Encouragements.OnAnnounce += praise.Say;
        show.OnTimeOut += () => praise.Say(Phrases.BoardTimeOut);
        var hud = new BoardHud(board, new(pool));
        var look = new Group();
        var table = new Stagenode("Table")
        {
            look,
            hud.Header,
            new Stagenode("Board") { show },
            new Stagenode("Stones") { pool },
            hud.Build(),
            new TutorialSet(board).Build(),
            new Stagenode("Banners") { banners.Select(static banner => banner.Node), praise.Node },
        };
        var (book, page) = (new Book(), new Page());
        book.DefaultPage = page;
        return new("Games")
        {
            new GameModeSet { GameModeBook = book, GameModePage = page },
            new Stagenode("Book") { book, new Stagenode("Page") { page } },
            new Stagenode("Duel") { new Duel(), board, new BuffBoardManager(board), new BoardTracking(board.Flow), new TableTop(table, look), table },
        };
    }
}
