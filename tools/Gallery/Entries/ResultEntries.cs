/*
 * Shows the screens after a match and the opening of chests, frozen at chosen moments of their
 * animations. Moments turns one builder and a list of times into numbered entries. Results screens
 * go through Show, whose Player component drives the view once the scene runs; chests go through
 * Open, whose Opener component starts the show in the same way. Both end in PopupEntries.Screen.
 * Nothing is animated while nodes are being built, so each builder only prepares what Start will
 * set off.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Minigames;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Chests;

namespace Gallery;

/// <summary>The results screens and the chests, each at several moments.</summary>
static class ResultEntries
{
    private static readonly Slide ExtraTurn = new() { Header = "slide.extra-turn", Board = "slide_extra_turn" };
    private static readonly Slide Capture = new() { Header = "slide.capture", Board = "slide_capture" };

    /// <summary>
    /// The spreads run Moments at once, but it only stores the builders. Mira, Gems and Meter are
    /// declared below and may therefore be read inside the lambdas, not directly in this list.
    /// </summary>
    public static readonly Entry[] All =
    [
        .. Moments("victory", "a level is won with two stars", static () => Victory(24, Rank.Two), .2f, 1, 3),
        .. Moments(
            "swing-meter", "a needle multiplies the gems of a level",
            static () => Show(new VictoryPvE(), view => view.Show(Win(24, Rank.Three), Mira, gems: 5, hasStars: true, WinningScore, Meter)),
            1.7f, 2.3f, 3.1f),
        .. Moments("first-victory", "an early level, which has no stars yet", static () => Victory(3, Rank.Two), .2f, .7f, 2),
        .. Moments("superb", "three stars melt into one", static () => Victory(31, Rank.Superb), 1, 1.9f, 3.4f),
        .. Moments("perfect", "a perfect win", static () => Victory(48, Rank.Perfect), 1, 2.2f, 3.6f),
        .. Moments(
            "new-rule", "a victory that introduces a rule", static () => Show(new VictoryTutorial(), view => view.Show(1, Mira, ExtraTurn)), .4f, 2.2f, 4.6f),
        .. Moments(
            "new-capture", "a victory that introduces captures", static () => Show(new VictoryTutorial(), view => view.Show(2, Mira, Capture)), 1.4f, 3, 4.6f),
        .. Moments(
            "defeat", "a lost level, which costs a life", static () => Defeat(new() { Count = 3, MissingCount = 2, HasLives = true }), .2f, .8f, 2),
        new(
            "defeat-many", "a lost level for a player with more lives than usual",
            static () => Defeat(new() { Count = 8, HasLives = true, IsFull = true }), .8f),
        .. Moments(
            "defeat-free", "a lost level while lives are infinite",
            static () => Defeat(new() { Count = 3, MissingCount = 2, HasLives = true, IsInfinite = true, InfiniteRemainingDuration = TimeSpan.FromMinutes(12) }),
            .2f, .8f, 2),
        new("defeat-early", "one of the first levels is given up before the player has won a stone", static () => Show(new DefeatPvE(), view => view.Show(
            Lose(5), new FinalScore(Player: 0, Opponent: 0, Phrases.CharacterMira), lives: null, 5, hasMap: false, Mira)), 2),
        .. Moments(
            "boss-chest", "a boss chest appears, shakes, bursts open and shows its cards", static () => Open("boss", "ember"), .25f, .9f, 1.5f, 2.2f, 4.6f, 7),
        .. Moments("first-star-chest", "the chest for the first stars", static () => Open("firststar", "dusk"), .9f, 1.5f, 3),
        .. Moments("free-chest", "a chest for an advert", static () => Open("adchest", "lagoon"), .9f, 1.5f, 3),
        .. Moments("powerup-chest", "a chest full of boosts", static () => Open("powerup", "lagoon"), .9f, 1.5f, 3),
        new("star-chest-info", "how many more stars the chest needs", static () => PopupEntries.Screen(new StarChestInfoPopup().Build(
            new() { GraphicsObject = "star", MinJewels = 8, MaxJewels = 16, MinRandomBoosts = 1, MaxRandomBoosts = 1 }, RewardSprites.Create(), 8, 15)), .8f),
        .. Moments("star-chest", "a star chest with something that the player already owns", static () => Open("star", "dusk"), .9f, 2.4f, 3.6f, 5.5f),
    ];

    /// <summary>
    /// The profile used for the player's opponent in each results screen, whatever level the entry
    /// passes beside it.
    /// </summary>
    private static readonly NodeCharacterProfile Mira = new() { CharacterId = "Mira", Level = 24 };

    private static FinalScore WinningScore => new(Player: 31, Opponent: 18, Phrases.CharacterMira);

    /// <summary>
    /// Serves twice: as the first card of the boss chest, and as what the marble board is cashed in
    /// for in the other chests.
    /// </summary>
    private static readonly PrizeFace Gems = new(new(GemArt.Gem, Phrases.NumberPlus(30)), Phrases.PrizeGems.ToUpper(), RarityLook.Common);

    /// <summary>
    /// Only "boss" gets the three boss prizes; another name gets the two others, of which the first
    /// is a board already owned and so exchanged for gems. The background is chosen separately from
    /// the chest.
    /// </summary>
    internal static IEnumerable<Stagenode> Open(string chest, string background)
    {
        PrizeFace[] bossPrizes =
        [
            Gems,
            new(new(TreasureArt.EndlessHeart, Phrases.TimeMinutes(15)), Phrases.PrizeFreeLives.ToUpper(), RarityLook.Epic),
            new(new(BoostArt.Swap, Phrases.NumberTimes(3)), Phrases.BoostSwap.ToUpper(), RarityLook.Uncommon) { IsNew = true },
        ];
        PrizeFace[] otherPrizes =
        [
            new(new(BoardLook.Marble.Miniature), CombinedText.FromTable("skin.board-marble").ToUpper(), RarityLook.Epic) { CashedIn = Gems },
            new(new(BoostArt.Burn, Phrases.NumberTimes(1)), Phrases.BoostBurn.ToUpper(), RarityLook.Uncommon),
        ];
        var prizes = chest == "boss" ? bossPrizes : otherPrizes;
        var show = new ChestShow();
        // Play is wrapped in a lambda because the show's nodes don't exist yet. Build runs in the
        // return statement below, and Opener calls Play when it starts in the scene.
        var opener = new Opener(() => show.Play(
            [new(ChestGraphicsCollection.GetChestGraphics(chest), ChestGraphicsCollection.GetBackground(background), prizes)], null,
            static () => { }, static () => { }));
        return PopupEntries.Screen(ArtEntries.Backdrop(), show.Build(), new Stagenode("Opener") { opener });
    }

    /// <summary>
    /// Delays an action until the component starts, when the nodes around it have been built.
    /// </summary>
    private sealed class Opener(Action open) : Stagelet
    {
        protected override void Start() => open();
    }

    /// <summary>
    /// The second numbers rise from 0 and mirror around .5. Read as the starts of zones, the one
    /// for 5 runs from .45 to .55 and is the narrowest. Keep them in ascending order when changing
    /// a zone, and change its mirror image too.
    /// </summary>
    private static readonly MiniGameData Meter = new()
    {
        RvMiniGameConfig = new() { DefaultGemValue = 5, NeedleSpeedSeconds = 1.5f },
        MultiplierZones = [new(1, 0), new(2, .16f), new(3, .32f), new(5, .45f), new(3, .55f), new(2, .68f), new(1, .84f)],
    };

    /// <summary>
    /// Numbers entries from 1 in the order of the times: "victory" with .2, 1 and 3 gives
    /// victory-1, victory-2 and victory-3. A time inserted in the middle renumbers the later
    /// entries, so add new ones at the end if the names should last.
    /// </summary>
    internal static IEnumerable<Entry> Moments(string name, string about, Func<IEnumerable<Stagenode>> build, params float[] seconds) =>
        seconds.Select((moment, index) => new Entry($"{name}-{index + 1}", $"{about}, after {moment} s", build, moment));

    /// <summary>
    /// Stars begin at level 5, so level 3 is shown without them even though a rank is passed, and
    /// level 24 with them.
    /// </summary>
    internal static IEnumerable<Stagenode> Victory(int level, Rank rank) =>
        Show(new VictoryPvE(), view => view.Show(Win(level, rank), Mira, gems: 5, hasStars: level >= 5, WinningScore));

    /// <summary>
    /// A narrow loss by 21 to 22 at level 24. The phrase takes the two scores the other way round,
    /// opponent first, so a change of score has to be made in both places.
    /// </summary>
    private static IEnumerable<Stagenode> Defeat(LivesSnapshot lives) =>
        Show(new DefeatPvE(), view => view.Show(
            Lose(24), new FinalScore(Player: 21, Opponent: 22, Phrases.CharacterMira, Phrases.ScoreYourSideEmpty(22, 21)), lives, 5, hasMap: true, Mira));

    private static PvEResultsData Win(int level, Rank rank) => new(IsWinner: true, level, rank, HasPreviouslyCompleted: false);

    private static PvEResultsData Lose(int level) => new(IsWinner: false, level, Rank.None, HasPreviouslyCompleted: false);

    /// <summary>
    /// The type parameter lets fill call the Show method of the concrete view, while Player only
    /// needs the common base. Fill isn't run here but handed to Player, which calls it after
    /// BuildScreen has made the nodes.
    /// </summary>
    private static IEnumerable<Stagenode> Show<T>(T view, Action<T> fill) where T : ResultsView =>
        PopupEntries.Screen(GameOverMenu.BuildEvening(), new Stagenode("Results") { new Player(view, () => fill(view)), view.BuildScreen() }.Fill());

    /// <summary>Opens and updates a results screen, as the game's menu does after a match.</summary>
    private sealed class Player(ResultsView view, Action fill) : Stagelet
    {
        protected override void Start()
        {
            // The state is entered before the view plays, and from then on Update keeps it moving;
            // without that forwarding the view would get no updates, as no menu is there to send
            // them.
            view.EnterState();
            view.Play(fill);
        }

        protected override void Update() => view.UpdateState();
    }
}
