/*
 * Puts displays in front of a running game, so that the gallery can show them although no screen
 * leads there. Each entry's Play builds nodes, hands them to Show, and then calls the displays'
 * own methods directly, as a tap or an event would. Show starts the game, adds the nodes to the
 * main scene and steps the host, so the calls after it can use both the services and the placed
 * displays. Play methods that need a service while they build their nodes call GameEntries.Start
 * themselves first. The match results are made up here, not played.
 */
using System.Runtime.InteropServices;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Displays;
using Varnolo.LegacyBoard.Tutorials;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Save.Providers;
using Varnolo.Ui.Map.Challengers;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Collection;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Results.Books;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Store;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Displays;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;
using static Gallery.RunningGame;

namespace Gallery;

/// <summary>Displays that no screen currently uses. The entries show how they work.</summary>
static class OlderDisplayEntries
{
    /// <summary>
    /// Popup, GameOver and DuelOver return complete entries for displays that differ only in type
    /// or numbers. The other entries name their own Play method. Nothing is built until Play runs,
    /// so creating this array doesn't need a running game.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("challengers", "opponents on a map of separate nodes: beaten, next, later, and a boss", GameEntries.BuildGame, 1) { Play = Challengers },
        new("mask-area", "stones that enter an area are covered by its mask", GameEntries.BuildGame, .5f) { Play = MaskStones },
        new("lock-panels", "locked pages, and one that is open", GameEntries.BuildGame, .5f) { Play = LockPages },
        new("page-links", "a page that was found by its name, a panel that appeared later, and a sign for this operating system", GameEntries.BuildGame, 1.5f)
        {
            Play = LinkPages,
        },
        Popup("data-found", "the game has found older progress", static popup => popup.Build(), static (DataFoundPopupDisplay popup) => popup.Display()),
        Popup("data-found-sure", "the confirmation, with what would be lost", static popup => popup.Build(), static (DataFoundPopupDisplay popup) =>
        {
            popup.Display();
            // The tap is put off until half a second after Display, so the first question is
            // already open when the confirmation is asked for.
            Callback.After(.5f).Then(popup.OnTapLoadOld);
        }),
        Popup("quit-game", "the question before the whole game closes", static popup => popup.Build(), static (QuitGameDisplay popup) => popup.Display()),
        Popup("forfeit-game", "the question before a match is given up", static popup => popup.Build(), static (ForfeitGameDisplay popup) => popup.Display()),
        Popup(
            "recharge-powerup", "a boost that is being recharged", static popup => popup.Build(BoostKind.All[1]),
            static (RechargePowerupDisplay popup) => popup.Display()),
        new("tutorials-again", "the older board's lessons, which can be repeated", GameEntries.BuildGame, 1.5f) { Play = RepeatTutorials },
        new("boosts-on-offer", "the number of each boost in an offer", GameEntries.BuildGame, .5f) { Play = OfferBoosts },
        new("skin-tiles", "tiles that are filled one after the other", GameEntries.BuildGame, .5f) { Play = ChooseSkins },
        new("tooltip", "a short text that disappears after a few seconds", GameEntries.BuildGame, .5f) { Play = ShowTooltip },
        GameOver("book-victory", "a brilliant victory in the older results screen", Rank.Superb, isWon: true),
        GameOver("book-defeat", "a lost level in the older results screen, which costs a life", Rank.Two, isWon: false),
        DuelOver("book-duel-won", "a won duel in the older results screen", trophies: 30),
        DuelOver("book-duel-lost", "a lost duel in the older results screen", trophies: -12),
    ];

    /// <summary>Shows nodes in front of the running game, which provides the services that they need.</summary>
    private static void Show(HeadlessHost host, params IEnumerable<Stagenode> nodes)
    {
        // The argument expressions of a call to Show are evaluated before this line, so nodes that
        // need services in their constructors require an earlier Start by the caller. Such callers
        // rely on this second Start keeping the game and the progress they have just set up. A
        // lazy sequence of nodes is different: its lambdas run only after this line.
        GameEntries.Start(host);
        // The backdrop is the first child and the nodes follow in the order in which they were
        // passed.
        var container = new Stagenode("Shown") { ArtEntries.Backdrop(), nodes }.Fill();
        container.Order = 2;
        // The scene is looked up after Start because it must already be loaded. If it weren't,
        // Find's result would be null and this line would fail.
        host.Stage.Scenes.Find(MainScene.BuildIndex)!.Add(container);
        // The host steps before Show returns, so callers talk to displays that have already been
        // on the stage for two steps.
        host.Step(2);
    }

    private static void OfferBoosts(HeadlessHost host)
    {
        // The sequence is used twice, once for the nodes and once for the displays, so ToArray is
        // essential. Without it, the second pass would create new displays that aren't on the
        // stage, and the visible ones would stay empty. The rows go down by 260: the first is at
        // 420, the second at 160, the third at -100.
        var displays = BoostKind.All.Select((kind, i) =>
        {
            var icon = new Picture();
            var amount = new Label(Typography.Bold(FontSize.Title));
            var ground = new Picture(SlabArt.Slab(ColorScheme.Cream, 48, 12));
            var display = new PowerupMultiWareDisplay { PowerupIcon = icon, PowerupAmount = amount };
            return (Kind: kind, Display: display, Node: new Stagenode("Offer", Rect.Around(0, 420 - i * 260, 520, 220))
            {
                display, new Stagenode("Ground") { ground, new ColorProfileAssign() }.Fill(), new Stagenode("Icon", Rect.Around(-140, 0, 160, 160)) { icon },
                new Stagenode("Amount", Rect.Around(110, 0, 240, 100)) { amount },
            });
        }).ToArray();
        Show(host, displays.Select(static display => display.Node));
        // The wares come from the loaded assets, which are available only because Show has started
        // the game. Each boost finds its ware by WareId, so a boost without a ware in the
        // repository would stop the entry here.
        foreach (var (kind, display, _) in displays)
            display.Display(Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Varnolo.Players.Mercantile.Ware>(kind.WareId)!.OfAmount(1200));
    }

    private static void ChooseSkins(HeadlessHost host)
    {
        // The order matters for the index arithmetic below: 0 to 2 are boards and 3 to 5 are
        // stones. Within each group, the second and third have a higher index in RarityLook, and
        // the third also has a lock text.
        CosmeticOption[] options =
        [
            new BoardOption(), new BoardOption { Rarity = RarityLook.All[1] }, new BoardOption { Rarity = RarityLook.All[2], Lock = Phrases.CardLock(40) },
            new StoneOption(), new StoneOption { Rarity = RarityLook.All[1] }, new StoneOption { Rarity = RarityLook.All[2], Lock = Phrases.CardLock(60) },
        ];
        // The remainder gives the column and the quotient gives the row. Option 4, for example, is
        // in column 1 and row 1, so it is placed at x = 280 - 280 = 0 and y = 200 - 360 = -160.
        Show(host, options.Select(static (option, i) => option.In(Rect.Around(i % 3 * 280 - 280, 200 - i / 3 * 360, 232, 296))));
        for (var i = 0; i < 3; i++)
        {
            // Board i goes to option i and stone set i to option i + 3. A board option gets one
            // picture, while a stone option gets a call for each stone of its set.
            options[i].SetOptionSkin(BoardLook.All[i].Miniature);
            foreach (var stone in StoneSet.All[i].Stones) options[i + 3].SetOptionSkin(stone);
        }
        // These are the indices of the first option in each row. Both rows get the same states:
        // the first option is equipped and selected, the second is told that it became visible,
        // and the third, which has the lock text, gets its locked state updated.
        foreach (var column in new[] { 0, 3 })
        {
            options[column].UpdateEquippedState(true);
            options[column].OnSelected();
            options[column + 1].OnVisible();
            options[column + 2].UpdateLockedState(false);
        }
    }

    /// <summary>
    /// T is inferred from the open lambda, which is why the entries write out its parameter type
    /// but not that of the build lambda. The build delegate creates the node and may pass
    /// arguments, such as the boost that is recharging.
    /// </summary>
    private static Entry Popup<T>(string name, string about, Func<T, Stagenode> build, Action<T> open)
        where T : PopupDisplay, new() => new(name, about, GameEntries.BuildGame, 1.5f)
    {
        Play = host =>
        {
            // The popup is created inside Play, so each run gets a fresh one. It must be built and
            // placed by Show before open is called on it.
            var popup = new T();
            Show(host, build(popup));
            open(popup);
        },
    };

    private static void Challengers(HeadlessHost host)
    {
        // Start is needed here, before Show, because the progress, the saga service and the
        // constructor of ChallengerNode all use the running game.
        GameEntries.Start(host);
        // The wins are entered before the saga service is initialized, and the nodes are created
        // after that. With levels below 23 won, the four nodes for 21 to 24 can show two beaten
        // levels, the next one and a later one.
        GameEntries.WinLevelsBefore(23);
        host.Run(Get<ISagaService>().Initialize);
        // Only the number of elements counts here, as the lambda ignores the values. The level
        // numbers come from BaseLevel in the ChallengerSetDisplay below, so the two must be
        // changed together. The array keeps the same four nodes for the display list, the layout
        // and the final update.
        var levels = new[] { 21, 22, 23, 24 }.Select(static _ => new ChallengerNode()).ToArray();
        var bosses = new ChallengerNode(isBoss: true);
        var numerals = new ChallengerLevelDisplay { MaxLevel = 3 };
        var later = BuildPanel(ColorScheme.Sun);
        var last = BuildPanel(ColorScheme.Off);
        // The display gets the panels themselves, and the same two panels are placed beside it on
        // the "Next" node. Neither has a number until SetLevel is called.
        var next = new NextChallengerLevelUpDisplay { MaxLevel = 30, ChallengerLevel = later, MaxChallengerLevel = last };
        // The level nodes form two columns: node 3 is at x = 420 - 210 = 210 and y = 560 - 380 =
        // 180. The boss has a set display of its own, whose BaseLevel is 20. "Numerals" gets three
        // panels, which matches its MaxLevel of 3.
        Show(host,
            new Stagenode("Next", Rect.Around(0, 800, 300, 120)) { next, later, last },
            new Stagenode("Levels")
            {
                new ChallengerSetDisplay { BaseLevel = 21, Hue = new(Palette.Go), ChallengerDisplays = [.. levels.Select(static node => node.Display)] },
                levels.Select(static (node, i) => node.Build(i % 2 * 420 - 210, 560 - i / 2 * 380)),
            },
            new Stagenode("Bosses")
            {
                new ChallengerSetDisplay { BaseLevel = 20, Hue = Hue.White, ChallengerDisplays = [bosses.Display] }, bosses.Build(0, -260),
            },
            new Stagenode("Numerals", Rect.Around(0, -660, 300, 160))
            {
                numerals,
                Enumerable.Range(1, 3).Select(static _ => new Stagenode("Panel")
                {
                    new Picture(SlabArt.Slab(ColorScheme.Panel, 48, 12)), new Stagenode("Numeral") { new Label(Typography.Bold(FontSize.Action)) }.Fill(),
                }.Fill()),
            });
        // Levels are set only after Show, when the panels and labels are below their displays.
        numerals.SetLevel(2);
        next.SetLevel(24);
        // The boss is included here because it isn't part of the levels array. Each display is
        // refreshed directly, without waiting for the map to reach it.
        foreach (var node in levels.Append(bosses)) node.Display.UpdateDisplay(isReached: true);

        static Stagenode BuildPanel(ColorScheme colorScheme) => new Stagenode("Panel")
        {
            new Picture(SlabArt.Slab(colorScheme, 48, 12)), new Stagenode("Level") { new Label(colorScheme.TextStyle(FontSize.Title)) }.Fill(),
        }.Fill();
    }

    /// <summary>A map node that shows the opponent of a level.</summary>
    private sealed class ChallengerNode
    {
        /// <summary>
        /// The book sits on the same node as the display and is the parent of the three pages:
        /// locked, unlocked and completed.
        /// </summary>
        private readonly Book _book = new();
        /// <summary>
        /// The order is that of the pages: locked, unlocked, completed. Build passes the matching
        /// index to BuildPage, while the display gets the whole array.
        /// </summary>
        private readonly Label[] _numbers =
        [
            new(Typography.Bold(FontSize.Title)),
            new(ColorScheme.Sun.TextStyle(FontSize.Action)),
            new(ColorScheme.Player.TextStyle(FontSize.Title))
        ];
        private readonly RankDisplay _stars = StarRow.BuildSmall(60);
        /// <summary>
        /// This picture is placed for both kinds of node, but only a boss display receives it in
        /// ChallengerImages.
        /// </summary>
        private readonly Picture _boss = new();
        private readonly bool _isBoss;

        /// <summary>
        /// The saga service must be initialized before this runs, because the node manager is read
        /// from its main saga. Both kinds of display share the same labels, stars and page
        /// properties, so Build can treat them alike and needs the flag only for the stone of a
        /// beaten boss.
        /// </summary>
        public ChallengerNode(bool isBoss = false)
        {
            _isBoss = isBoss;
            var nodes = Get<ISagaService>().MainSaga.NodeManager;
            Display = isBoss
                ? new MainChallengerDisplay
                {
                    Locked = new(), Unlocked = new(), Completed = new(), NodeManager = nodes, LevelTexts = _numbers, RankDisplay = _stars,
                    ChallengerImages = [_boss],
                }
                : new ChallengerDisplay
                {
                    Locked = new(), Unlocked = new(), Completed = new(), NodeManager = nodes, LevelTexts = _numbers, RankDisplay = _stars,
                };
        }

        public ChallengerDisplay Display { get; }

        /// <summary>
        /// The pages, labels and stars placed here are the very instances that the display was
        /// given in the constructor, so what it changes is what can be seen. Build should be called
        /// once for each object, as a second call would put the same instances into another node.
        /// </summary>
        public Stagenode Build(float x, float y) => new("Challenger", Rect.Around(x, y, 300, 300))
        {
            _book, Display,
            BuildPage(Display.Locked, LevelArt.Later, 0, new Stagenode("Lock", Rect.Around(70, -70, 96, 96)) { new LockDisplay() }),
            BuildPage(Display.Unlocked, LevelArt.Next, 1),
            BuildPage(Display.Completed, _isBoss ? LevelArt.Boss : LevelArt.DoneStone(null), 2, _stars.In(Rect.Around(0, -116, 240, 80))),
            new Stagenode("Boss", Rect.Around(0, 170, 260, 260)) { _boss },
        };

        /// <summary>
        /// The number is an index into _numbers, not a level. The children go on the same page as
        /// the stone, so the lock belongs to the locked page and the stars to the completed one.
        /// </summary>
        private Stagenode BuildPage(Page page, Sprite stone, int number, params IEnumerable<Stagenode> children) =>
            new Stagenode("Page")
            {
                page,
                new Stagenode("Stone", Rect.Around(0, 0, 232, 200)) { new Picture(stone), new Stagenode("Number") { _numbers[number] }.Fill(20) },
                children,
            }.Fill();
    }

    private static void MaskStones(HeadlessHost host)
    {
        // The area and the mask have the same position and size but are separate nodes. MaskArea
        // receives the area, while the mask is placed among the stones.
        var area = new Stagenode("Area", Rect.Around(0, 0, 560, 560)) { new Picture(SlabArt.Socket) };
        // The 25 stones form a grid of five by five, 230 apart. Stone 7 is in column 2 and row 1,
        // at x = 0 and y = -230. The area reaches 280 from its centre, so stones at 0 lie inside,
        // those at 230 reach from 130 to 330 and cross its edge, and those at 460 begin at 360,
        // outside.
        Show(host, area, new Stagenode("Stones")
        {
            new Stagenode("Mask", Rect.Around(0, 0, 560, 560)) { new Mask(), new MaskArea(area) },
            Enumerable.Range(0, 25).Select(static i => new Stagenode("Stone", Rect.Around(i % 5 * 230 - 460, i / 5 * 230 - 460, 200, 200))
            {
                new Picture(StoneArt.Glass[i % 6]),
            }),
        });
    }

    /// <summary>
    /// The three pages differ only in their lock. The first depends on a feature flag and leaves
    /// its level label unused. The other two use the same display with a minimum level of 40 and of
    /// 12, so the player's level decides between them.
    /// </summary>
    private static void LockPages(HeadlessHost host) => Show(host,
        BuildLocked(0, static (panel, _) => new PageFeatureLockDisplay { FeatureName = "newFTUE", ShouldBeTrue = false, Panel = panel }),
        BuildLocked(1, static (panel, level) => new PageLevelLockDisplay { MinLevel = 40, Panel = panel, LevelText = level }),
        BuildLocked(2, static (panel, level) => new PageLevelLockDisplay { MinLevel = 12, Panel = panel, LevelText = level }));

    private static Stagenode BuildLocked(int index, Func<Stagenode, Label, Stagelet> build)
    {
        // The label and the panel are created before the page because the build delegate connects
        // them to the lock. The label stays empty if the lock doesn't fill it.
        var level = new Label(Typography.Bold(FontSize.Title));
        var panel = new Stagenode("Closed")
        {
            new Picture(SlabArt.Slab(ColorScheme.Off, 64, 16)),
            new Stagenode("Padlock", Rect.Around(0, 30, 160, 160)) { new Picture(GemArt.Lock) },
            new Stagenode("Level", Rect.Around(0, -110, 300, 80)) { level },
        }.Fill();
        // The panel is the last child, after the chest that it covers, and fills the page. The
        // pages are 460 apart: 540, 80 and -380.
        return new("Page", Rect.Around(0, 540 - index * 460, 860, 400))
        {
            build(panel, level),
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            new Stagenode("Contents", Rect.Around(0, 0, 260, 260)) { new Picture(ChestArt.Closed(ChestLook.Boss)) },
            panel,
        };
    }

    private static void LinkPages(HeadlessHost host)
    {
        var first = new Page();
        var second = new Page();
        // The panel's node starts with an alpha of 0, and the panel is told to go on only by the
        // call at the end of this method.
        var latePanel = new InitialPanelDisplay(.5f);
        var pages = new Stagenode("Pages", Rect.Around(0, 300, 860, 500))
        {
            new Book { DefaultPage = first },
            BuildPage(first, "first", ColorScheme.Panel), BuildPage(second, "second", ColorScheme.Hero),
        };
        Show(host, pages,
            new Stagenode("Late", Rect.Around(0, -220, 600, 160))
            {
                new Group { Alpha = 0 },
                new Animatable(Motions.Popup),
                latePanel,
                new Picture(SlabArt.Slab(ColorScheme.Sun, 48, 12)),
                new Stagenode("Words") { new Label(Phrases.ButtonContinue, ColorScheme.Sun.TextStyle(FontSize.Title)) }.Fill(24),
            },
            BuildSystem(-320, "LINUX", OSPlatform.Linux), BuildSystem(0, "WINDOWS", OSPlatform.Windows), BuildSystem(320, "MACOS", OSPlatform.OSX));
        // The page is found below "pages" by the text of its PageLink, so the string must match
        // the one given to BuildPage. Because the book starts on the first page, a visible second
        // page shows that the link worked.
        PageLink.GetPage(pages, "second")!.GoTo();
        latePanel.OnAnalyticRequestCompleted();

        // The link text is both the key for GetPage and the visible name.
        static Stagenode BuildPage(Page page, string link, ColorScheme colorScheme) =>
            new Stagenode("Page")
            {
                page,
                new PageLink(link),
                new Picture(SlabArt.Slab(colorScheme, 64, 16)),
                new Stagenode("Name") { new Label(CombinedText.Untranslated(link), Typography.Bold(FontSize.Action)) }.Fill(24),
            }.Fill();

        // All three signs are built on each system. They differ only in the OSPlatform that
        // PlatformSpecificDisplay receives, so the choice between them is left to that display.
        static Stagenode BuildSystem(float x, string name, OSPlatform system) => new("System", Rect.Around(x, -480, 280, 100))
        {
            new PlatformSpecificDisplay(system), new Picture(SlabArt.Slab(ColorScheme.Go, SlabArt.Pill, 8)),
            new Stagenode("Name") { new Label(CombinedText.Untranslated(name), ColorScheme.Go.TextStyle(44)) }.Fill(20),
        };
    }

    private static void RepeatTutorials(HeadlessHost host)
    {
        GameEntries.Start(host);
        var progress = Get<IProgressDataProvider>();
        // The first five lessons are marked as completed before the manager is created, so there
        // is something to repeat.
        foreach (var tutorial in BoardTutorial.All.Take(5)) progress.PlayerCompletedABoardRuleTutorial(tutorial.Key);
        var scenes = host.Stage.Scenes;
        // The older board's scene is opened before its board and tutorials are looked up. Both
        // searches include inactive objects, and both must find something.
        scenes.FindFirst<OlderBoardScene>()!.Open();
        var tutorials = new TutorialManager(scenes.FindFirst<Board>(onlyActive: false)!, scenes.FindFirst<TutorialSet>(onlyActive: false)!);
        // The popup and the button share one manager, so a lesson chosen in the popup concerns the
        // same board. The popup's nodes are passed to Show separately, beside the button.
        var popup = new TutorialPopupDisplay(tutorials, Get<IBoardRulesSlidesConfigDataProvider>());
        Show(host, new Stagenode("Tutorials", Rect.Around(0, -740, 480, 88)) { tutorials, new TutorialButtonDisplay(tutorials, popup) }, popup.Build());
        popup.Display();
    }

    private static void ShowTooltip(HeadlessHost host)
    {
        // The tooltip shares its node with a PopupBook, and the text is a page below it. It is
        // opened by the same method as a tap, after Show has placed everything.
        var tooltip = new TooltipDisplay();
        Show(host, new Stagenode("Tooltip", Rect.Around(0, 100, 600, 160))
        {
            new PopupBook(), tooltip,
            new Stagenode("Popup")
            {
                new Page(),
                new Picture(SlabArt.Slab(ColorScheme.Cream, 48, 8)),
                new Stagenode("Words")
                {
                    new Label(Phrases.BoostSwapEffect, Typography.Plain with { Color = Palette.Dusk }) { Fit = TextFit.WrapAndShrink },
                }.Fill(24),
            }.Fill(),
        });
        tooltip.OnTapDisplay();
    }

    private static Entry DuelOver(string name, string about, int trophies) => new(name, about, GameEntries.BuildGame, 3)
    {
        Play = host =>
        {
            // The display is placed first because the opponent's look needs the loaded assets,
            // which Get can supply only once Show has started the game.
            var book = new MultiplayerGameOverDisplay();
            Show(host, book.Build());
            var opponent = new NodeCharacterProfile();
            opponent.BuildFrom(
                Look.Of(Faces.OutfitOf("Bo"), Get<IResourceLoadTask<AssetRepository>>().Resource!), new("character_you_stagemold", "Dawn"), "Bo", 480);
            // The sign of the trophies decides everything else: 30 gives a win by 25 to 14, and
            // -12 a defeat by 19 to 25. Zero would count as a defeat.
            var isWon = trophies > 0;
            var playerResult = CreateResult(Get<CharacterManager>().Player, score: isWon ? 25 : 19);
            var opponentResult = CreateResult(opponent, score: isWon ? 14 : 25);
            book.ShowResults(new()
            {
                Winner = isWon ? playerResult : opponentResult,
                Losers = [isWon ? opponentResult : playerResult],
                TrophiesEarned = trophies,
                CoinsEarned = 14,
            });
        },
    };

    private static Entry GameOver(string name, string about, Rank rank, bool isWon) => new(name, about, GameEntries.BuildGame, 3)
    {
        Play = host =>
        {
            var book = new LevelOverDisplay();
            Show(host, book.Build());
            var player = Get<CharacterManager>().Player;
            // The opponent comes from level 22 of the saga, while the result is invented: 21 to 12
            // for the winner. Only the player's result gets the rank, and the opponent's stays at
            // Rank.None.
            var opponent = Get<ISagaService>().GetLevelCharacterProfile(22);
            var playerResult = CreateResult(player, score: isWon ? 21 : 12, rank);
            var opponentResult = CreateResult(opponent, score: isWon ? 12 : 21);
            book.Tell(new() { Winner = isWon ? playerResult : opponentResult, Losers = [isWon ? opponentResult : playerResult] }, player);
        },
    };

    /// <summary>
    /// Moves, boosts and the rank's value are zero here, so the results screens get just a score
    /// and a rank to work with.
    /// </summary>
    private static PlayerGameResult CreateResult(Profile? player, int score, Rank rank = Rank.None) =>
        new(player, MovesMade: 0, PowerupsUsed: 0, score, RankValue: 0, rank);

    /// <summary>
    /// The subclass limits the display to saga games and offers Tell as a way to call ShowResults
    /// with results that weren't played.
    /// </summary>
    private sealed class LevelOverDisplay : GameOverDisplay
    {
        protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType.Saga);

        public void Tell(GameResults results, Profile player) => ShowResults(results, player);
    }
}
