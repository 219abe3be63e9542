/*
 * Lists gallery entries that show event popups, offers and the event buttons of the map with fixed
 * sample data, without playing through the game. An entry's builder makes a popup or a set of
 * buttons and hands it to PopupEntries.Screen, or appends a row of buttons to the nodes of
 * MapEntries.Map. The helpers share a few chests, one race and one list of names, so that the same
 * rewards and rivals turn up across entries. Deadlines are counted from GameClock.UtcNow when a
 * builder runs, which keeps the remaining time alike whenever the gallery is used.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Results;
using Varnolo.Ui.Widgets;

namespace Gallery;

/// <summary>Events and offers: every popup, every state of their buttons, and the map with all of them.</summary>
static class EventEntries
{
    /// <summary>
    /// Minimum and maximum are equal in each range, which leaves a single possible amount and keeps
    /// the pictures the same from run to run. ShortStreak has to come first, because static fields
    /// are initialised in textual order and both other chests copy it. What a copy doesn't override
    /// stays: LongStreak is still named "a" and still shows the star.
    /// </summary>
    private static readonly Chest
        ShortStreak = new() { Name = "a", GraphicsObject = "star", MinJewels = 40, MaxJewels = 40, MinRandomBoosts = 2, MaxRandomBoosts = 2 },
        LongStreak = ShortStreak with
        {
            MinJewels = 60, MaxJewels = 60, MinRandomBoosts = 3, MaxRandomBoosts = 3, MinUnlimitedLivesMinutes = 30, MaxUnlimitedLivesMinutes = 30,
        },
        FirstPlace = ShortStreak with { MinJewels = 150, MaxJewels = 150, MinRandomBoosts = 5, MaxRandomBoosts = 5, GraphicsObject = "powerup" };

    /// <summary>
    /// The reward ranges include both ends and follow each other without a gap: place 1, places 2
    /// to 3, places 4 to 10. From place 11 on there is no range, and Standings gives out Chest.None
    /// there too. Standings picks its chests by position itself and doesn't look up these chest
    /// ids.
    /// </summary>
    private static readonly StarTournamentOfferData Race = new()
    {
        StarsToEnter = 3, StarTournamentViewData = new() { OfferBackGroundColor = "Blue" },
        LeaderboardRewards =
        [
            new() { MinPositionInclusive = 1, MaxPositionInclusive = 1, ChestId = "a" },
            new() { MinPositionInclusive = 2, MaxPositionInclusive = 3, ChestId = "b" },
            new() { MinPositionInclusive = 4, MaxPositionInclusive = 10, ChestId = "c" },
        ],
    };

    /// <summary>
    /// This array is filled before the initialiser of Names below has run. That works because the
    /// builders are lambdas, which read the fields only when they are called; a builder run right
    /// here would find Names still null. The starter pack entries are numbered from 1, while their
    /// lambdas pass an index from 0.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("streak-invitation", "an invitation to a win streak", static () => Streak(null), 1.5f),
        new("streak-running", "a win streak in progress", static () => Streak(3), 1.5f),
        new("streak-reward", "the reward for a complete win streak", static () => Screen(EventRewardPopup.Build(
            Phrases.StreakReward, TreasureArt.Flame, EventLook.GetColorScheme(OfferBackGroundColor.Red), [StreakFusionInfoPanel.BuildBar(5, 5)],
            [.. EventLook.Describe([LongStreak], Sprites)], Nothing)), 1.5f),
        new("race-invitation", "an invitation to a race for stars", static () => Screen(StarTournamentStartPopUpView.Build(
            Race, FirstPlace, Sprites, End, Nothing, Nothing, Nothing, Nothing)), 1.5f),
        new("race-rules", "the rules of the race", static () => Screen(StarTournamentInfoPopUpView.Build(Race, 1, countsAllStars: false, Nothing)), 1.5f),
        new("race-standings", "the current places", static () => Standings(26), 1.5f),
        new("race-first", "the same while the player is first", static () => Standings(80), 1.5f),
        new("race-alone", "the race without any other players", static () => Standings(5, rivals: 0), 1.5f),
        new("race-reward", "the reward for a place in the race", static () => Screen(StarTournamentRewardPopUpView.Build(
            3, [.. EventLook.Describe([FirstPlace], Sprites)], Nothing)), 1.5f),
        .. Enumerable.Range(0, 3).Select(static pack => new Entry($"starter-pack-{pack + 1}", "an offer for a limited time", () => StarterPack(pack), 1.5f)),
        new("offer-no-adverts", "an offer for days without adverts", static () => Screen(NoAdsPopup.Build(
            new()
            {
                NoAdsDurationDays = 30,
                NoAdsPopUpViewData = new() { Title = "shop.no-adverts", DurationText = "offer.no-adverts-text", OfferBackGroundColor = "Green" },
            },
            [
                new(BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm), Phrases.TimeDays(30)),
                Boost(BoostType.Incinerate, 2),
                Boost(BoostType.Swap, 2),
                Boost(BoostType.BackOne, 2),
            ],
            new("$4.99", "", 0), new(LiveEventType.NoAds, "", false, default), Nothing, Nothing)), 1.5f),
        new("offer-lives", "an offer of infinite lives for an advert", static () => Screen(InfiniteLivesPopup.Build(
            new()
            {
                InfiniteLivesDurationMinutes = 30,
                InfiniteLivesPopUpViewData = new()
                {
                    Title = "offer.infinite-lives", DurationText = "offer.infinite-lives-text", WatchAdText = "offer.watch", OfferBackGroundColor = "Red",
                },
            },
            new(LiveEventType.InfiniteLives, "", false, End), Nothing, Nothing)), 1.5f),
        new("offer-lives-got", "the infinite lives begin", static () => Screen(InfiniteLivesConfirmationPopup.Build(TimeSpan.FromMinutes(30), Nothing)), 1.5f),
        new("event-coats", "the colours of event popups", ColorSchemes) { IsSample = true },
        new("event-buttons", "all states of the event buttons above the map", Buttons, .8f),
        new("map-events", "the map with all event buttons", static () => [.. MapEntries.Map(26, isOnNext: true), .. BuildRow()], .8f),
        new("map-events-start", "the same at the beginning of the map", static () => [.. MapEntries.Map(11, isOnNext: true), .. BuildRow()], .8f),
        new("map-events-top", "the same where the road runs along the upper edge", static () => [.. MapEntries.Map(19, isOnNext: true), .. BuildRow()], .8f),
        new("map-events-wide", "the same in a wide window", static () => [.. MapEntries.Map(24, isOnNext: true), .. BuildRow()], .8f) { Window = (1920, 1080) },
        new("victory-streak", "a won level extends the win streak", static () => PopupEntries.Screen(new StreakBarAlone(5, 2, 3).Build()), 1.5f),
        new("defeat-streak", "a lost level ends the win streak", static () => PopupEntries.Screen(new StreakBarAlone(5, 3, 0).Build()), 1.5f),
    ];

    /// <summary>
    /// There are as many names as Standings takes by default. Take returns fewer rows without an
    /// error if more rivals are asked for, so a larger field needs more names here. The star
    /// formula there stays above zero up to the 21st name (61 - 3 * 20 = 1).
    /// </summary>
    private static readonly string[] Names =
    [
        "Zuri", "Emre", "Zainab", "Tunde", "Nia", "Sipho", "Thandi", "Kwame", "Adaeze", "Chidi", "Leila", "Omar", "Yasmin", "Karim", "Salma", "Tariq", "Noor",
        "Hamza", "Dalia",
    ];

    /// <summary>
    /// Computed anew on each read, so it lies 47 hours and 12 minutes ahead of the moment when an
    /// entry is built, not of the moment when the class is loaded.
    /// </summary>
    private static DateTime End => GameClock.UtcNow.AddHours(47.2);

    private static SpriteRepository Sprites => RewardSprites.Create();

    /// <summary>
    /// Passed wherever a popup or view takes a callback, so that these callbacks have no effect in
    /// the gallery.
    /// </summary>
    private static void Nothing() { }

    private static IEnumerable<Stagenode> Screen(PopupFrame popup) => PopupEntries.Screen(popup);

    /// <summary>
    /// Null stands for a player who hasn't joined yet and gives the invitation; a number is the
    /// progress towards the goal of 5, so 3 shows a streak that is running.
    /// </summary>
    private static IEnumerable<Stagenode> Streak(int? current) =>
        Screen(StreakFusionPopUpView.Build(
            new() { StreakGoal = 5, StreakFusionViewData = new() { OfferBackGroundColor = "Red" } }, [ShortStreak], Sprites, current, End, Nothing, Nothing,
            Nothing));

    /// <summary>
    /// Mixes one row for the player with rows for the rivals and lets the star count alone decide
    /// the player's place. With 19 rivals, 26 stars lead to place 13, because twelve rivals have
    /// between 61 and 28 stars, and 80 stars lead to place 1. With no rivals the list holds only
    /// the player.
    /// </summary>
    private static IEnumerable<Stagenode> Standings(int stars, int rivals = 19)
    {
        var tournament = new ActiveStarTournament { Config = Race, PlayerStarCount = stars, EndTime = End };
        // Rivals get 61, 58, 55 and so on down to 7 stars. The position 0 is only a filler until
        // the rows are sorted and numbered from 1. The sort is stable and the player is appended
        // last, so on a tie the player would stand below the rival. The star counts used above
        // avoid ties: rivals leave a remainder of 1 when divided by 3, the player one of 2.
        StarTournamentPositionModel[] rows =
        [
            .. Names.Take(rivals).Select(static (name, i) => new StarTournamentPositionModel(0, 61 - 3 * i, name, false)).Append(new(0, stars, "", true))
                .OrderByDescending(static row => row.StarCount).Select(static (row, i) => row with { Position = i + 1 }),
        ];
        // Place 1 gets the large chest, places 2 to 10 the small one, and lower places Chest.None.
        // The player at place 13 therefore sees no reward in the own row.
        return Screen(StarTournamentLeaderboardPopUpView.Build(
            tournament, rows, position => position <= 10 ? position == 1 ? FirstPlace : ShortStreak : Chest.None, Sprites, Nothing, Nothing, Nothing));
    }

    /// <summary>
    /// The type has to be one that BoostKind.Find knows, because its result is used without a check
    /// for null.
    /// </summary>
    private static Reward Boost(string type, int amount) => PrizeFace.GetReward(BoostKind.Find(type)!, amount);

    /// <summary>
    /// Index 0 and 1 choose the first two packs and any other number the third, so a larger index
    /// repeats the purple pack instead of failing.
    /// </summary>
    private static IEnumerable<Stagenode> StarterPack(int pack)
    {
        (string Color, int Gems, string Price, string OldPrice, Reward[] Boosts, int Hours) offer = pack switch
        {
            0 => ("Gold", 150, "$1.99", "$4.99", [Boost(BoostType.Incinerate, 3)], 1),
            1 => ("Green", 400, "$4.99", "$9.98", [Boost(BoostType.Incinerate, 2), Boost(BoostType.Swap, 2), Boost(BoostType.BackOne, 2)], 2),
            _ => ("Purple", 1000, "$9.99", "$24.95", [Boost(BoostType.Incinerate, 4), Boost(BoostType.Swap, 3), Boost(BoostType.BackOne, 3)], 4),
        };
        // The rewards are listed as gems, boosts, then hours of endless lives. Pack 0 thus shows
        // three tiles (150 gems, one boost, one hour), and the other two packs show five.
        return Screen(StarterPackPopup.Build(
            new() { StarterPackData = new() { Title = "offer.starter-pack", OfferBackGroundColor = offer.Color } },
            [Reward.Gems(offer.Gems), .. offer.Boosts, new(TreasureArt.EndlessHeart, Phrases.TimeHours(offer.Hours))],
            new(offer.Price, offer.OldPrice, 0), new(LiveEventType.StarterPack, "", true, End), Nothing, Nothing));
    }

    /// <summary>
    /// Lays out one tile per enum value in two columns, so a new colour appears without a change
    /// here. Columns are 512 apart for tiles 488 wide, and rows 300 apart for tiles 270 high. The
    /// tile with index 3 lands in the second column and second row, at 40 + 512 = 552 and 60 + 300
    /// = 360.
    /// </summary>
    private static IEnumerable<Stagenode> ColorSchemes() => PopupEntries.Screen(Enum.GetValues<OfferBackGroundColor>().Select(
        static (colour, i) => Grid.At(
            $"{colour}", 40 + i % 2 * 512, 60 + i / 2 * 300, 488, 270, new Picture(SlabArt.Slab(EventLook.GetColorScheme(colour), 64, 16)),
            new Label(CombinedText.Untranslated($"{colour}"), Typography.Text))));

    /// <summary>
    /// Uses a separate instance for each state, because a button shows only what its last Show call
    /// gave it and the states have to stand side by side.
    /// </summary>
    private static IEnumerable<Stagenode> Buttons()
    {
        StreakFusionAccessPoint running = new(), complete = new();
        StarTournamentAccessPoint locked = new(), rising = new(), falling = new(), ended = new();
        OfferAccessPoint pack = new(LiveEventType.StarterPack, PopupMenu.StarterPack, ChestArt.Closed(ChestLook.Boosts)),
            lives = new InfiniteLivesAccessPoint(),
            noAds = new(LiveEventType.NoAds, PopupMenu.NoAds, BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm));
        running.Show(5, 2, End);
        complete.ShowComplete();
        locked.ShowLocked(1, 3, End);
        rising.ShowPlace(4, 7, End);
        // The only deadline in minutes here; the other timed buttons have almost two days left.
        // The pair of places also runs the other way round from the rising button: 12 and 9
        // instead of 4 and 7.
        falling.ShowPlace(12, 9, GameClock.UtcNow.AddMinutes(3));
        ended.ShowComplete();
        pack.Show(CombinedText.Empty, End);
        lives.Show(Phrases.TimeMinutes(30), End);
        // Receives default in place of a deadline, unlike the two offers above.
        noAds.Show(CombinedText.Empty, default);
        Stagenode[] nodes = [running.Node, complete.Node, locked.Node, rising.Node, falling.Node, ended.Node, pack.Node, lives.Node, noAds.Node];
        // Three columns at -300, 0 and 300, and rows that start at 400 and go down by 340. The
        // node with index 5 gets 300 and 60. The order of the array therefore decides the place of
        // each button.
        for (var i = 0; i < nodes.Length; i++) nodes[i].Position = new((i % 3 - 1) * 300, 400 - i / 3 * 340);
        return PopupEntries.Screen(nodes);
    }

    /// <summary>Builds the row of offers and events on the map, with more buttons than the game ever shows together.</summary>
    private static IEnumerable<Stagenode> BuildRow()
    {
        // Each button is given its state before AccessPointsView arranges them. The offers and the
        // events go in as two separate lists, and the callers append the result after the nodes of
        // the map.
        var streak = new StreakFusionAccessPoint();
        var race = new StarTournamentAccessPoint();
        var piggy = new PiggyBankButtonDisplay();
        OfferAccessPoint pack = new(LiveEventType.StarterPack, PopupMenu.StarterPack, ChestArt.Closed(ChestLook.Boosts)),
            lives = new InfiniteLivesAccessPoint();
        piggy.Show(72, false);
        streak.Show(5, 2, End);
        race.ShowPlace(4, 7, End);
        pack.Show(CombinedText.Empty, End);
        lives.Show(Phrases.TimeMinutes(30), End);
        return AccessPointsView.BuildRow([piggy, pack, lives], [streak, race]);
    }

    /// <summary>
    /// Shows the streak bar without the result screen around it and plays the change from one count
    /// to another. The entries use 2 to 3 for a won level and 3 to 0 for a lost one, both with a
    /// goal of 5.
    /// </summary>
    private sealed class StreakBarAlone(int goal, int before, int after) : Stagelet
    {
        private readonly StreakDisplay _streak = new();

        /// <summary>
        /// The component adds itself to the node next to the display. Without that it wouldn't be
        /// on the stage, and Start, which sets the animation going, wouldn't be called.
        /// </summary>
        public Stagenode Build() => new Stagenode("Streak") { this, _streak.In(StreakDisplay.Place) }.Fill();

        protected override void Start()
        {
            // The counts have to be set before Play, which takes no arguments of its own.
            _streak.Prepare(goal, before, after);
            _streak.Play();
        }
    }
}
