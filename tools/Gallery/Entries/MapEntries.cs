/*
 * Builds map screens from made-up progress. The lambdas in All call Map, which hands a
 * SampleProgress to the map display and yields the map, the controls around it and, last, a small
 * node called Start. When that node starts, its CentersMap scrolls the map and, if a level was
 * won, plays the win animation with the neighbouring StarCounter as receiver. Landmarks shares
 * none of this and lays out plain pictures in a grid.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Map;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;
using static Varnolo.Art.Grid;

namespace Gallery;

/// <summary>The map of all levels: its landscapes, a wide window, and the return from a won level.</summary>
static class MapEntries
{
    /// <summary>The progress of a player who has reached a certain level, with different numbers of stars on the way.</summary>
    internal sealed class SampleProgress(int nextLevel, int? nextChest = null) : INodeSaveDataProvider
    {
        /// <summary>
        /// GetRank reads this cyclically with level % 14, so levels 10 and 24 both get 4. Index 0
        /// also serves the first level of each ten.
        /// </summary>
        private static readonly int[] Stars = [3, 2, 3, 1, 3, 2, 3, 3, 1, 3, 4, 3, 2, 5];

        public int MaxPlayerProgress { get; set; } = nextLevel;
        /// <summary>
        /// Without an explicit chest, the next level is rounded up to a multiple of ten by integer
        /// division: 26 gives 35 / 10 * 10 = 30, 30 stays 30, and 31 gives 40.
        /// </summary>
        public int NextBossChest { get; set; } = nextChest ?? (nextLevel + 9) / 10 * 10;
        public LevelOutcome? Last { get; init; }

        public int GetRank(int level)
        {
            // The level just won has to come before the pattern, or the map would contradict the
            // outcome being animated: for level 26 won with 3 stars, the pattern would give
            // Stars[26 % 14], which is 2.
            if (level == Last?.Level) return Last.Stars;
            if (level >= MaxPlayerProgress) return 0;
            var isFirstOfTen = (level - 1) % 10 == 0;
            return isFirstOfTen ? Stars[0] : Stars[level % Stars.Length];
        }

        /// <summary>
        /// A chest can be opened only if it is the next one and its level is already passed. With
        /// progress 31 and chest 30, level 20 is Completed, 30 is Available and 40 is Locked. With
        /// progress 30, chest 30 is still Locked.
        /// </summary>
        public ChestNodeState GetChestState(int level)
        {
            if (level < NextBossChest) return ChestNodeState.Completed;
            return level == NextBossChest && level < MaxPlayerProgress ? ChestNodeState.Available : ChestNodeState.Locked;
        }
    }

    /// <summary>
    /// This must stay above All: static fields are initialized in textual order, and All enumerates
    /// the moments while it is being built.
    /// </summary>
    private static readonly (float Seconds, string Description)[] Moments =
    [
        (.35f, "the stars appear"), (.95f, "the stars fly, and the road begins to shine"), (1.3f, "the player's face hops to the next level"),
        (1.6f, "the next stone rises"), (2.1f, "everything is in place"),
    ];

    /// <summary>
    /// The landscape entries assume fifty levels for each landscape and open at the 26th of them,
    /// so the first shows level 26 and the second 76. The home entries all build the same scene and
    /// differ only in the seconds passed with it.
    /// </summary>
    public static readonly Entry[] All =
    [
        .. Landscape.All.Select(static (landscape, i) => new Entry(
            $"map-{landscape.Id.ToLowerInvariant()}", $"the map's landscape {i + 1}", () => Map(i * 50 + 26))),
        new("map-start", "the first levels", static () => Map(8)),
        new("map-wide", "the map in a wide window", static () => Map(236)) { Window = (1920, 1080) },
        .. Moments.Select(static (moment, i) => new Entry(
            $"map-home-{i + 1}", $"returning from a won level: {moment.Description}", () => Map(27, wonLevel: Win(26, stars: 3)),
            moment.Seconds)),
        new("landmarks", "the landmark of each group of ten levels", Landmarks),
        new("map-chest", "the map after a boss was beaten, with the chest to open", static () => Map(31, 30)),
    ];

    /// <summary>Returns the outcome of a level that the player has won for the first time.</summary>
    internal static LevelOutcome Win(int level, int stars) =>
        new(MatchId: "m", level, IsWon: true, Points: 0, stars, StarsBefore: 0, ChestStars: stars, IsNextLevelUnlocked: true);

    /// <summary>
    /// As an iterator, this creates its progress and map anew for each enumeration, so changes made
    /// while one entry is shown don't reach the next.
    /// </summary>
    internal static IEnumerable<Stagenode> Map(int nextLevel, int? nextChest = null, LevelOutcome? wonLevel = null, bool isOnNext = false)
    {
        var progress = new SampleProgress(nextLevel, nextChest) { Last = wonLevel };
        var map = new MapDisplay(new(() => progress)) { Portrait = Faces.Of("You", Palette.Sun) };
        yield return map.Build();
        yield return new Stagenode("Counters") { PagePart.Around(Margin + 36), ScreenEntries.BuildWallet().At(Margin, Margin) }.Fill();
        var settings = new RoundButton(IconArt.Settings).At(944, Top);
        settings.Add(new WindowCorner(isRight: true));
        yield return settings;
        yield return PlaceBar.ShowAll(Phrases.PlaceMap);
        // A given chest decides the segment to show, not the next level: Map(31, 30) centers on
        // the segment of level 30, where the chest is. With isOnNext, the island of the next level
        // is centered instead.
        var centerX = isOnNext ? MapPositions.IslandOf(nextLevel).X : MapPositions.MiddleOf(MapPositions.SegmentOf(nextChest ?? nextLevel));
        yield return new Stagenode("Start", Rect.Around(224, 880, 96, 96)) { new StarCounter(), new CentersMap(map, centerX, wonLevel) };
    }

    private static IEnumerable<Stagenode> Landmarks() =>
    [
        new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) },
        .. Enumerable.Range(0, 30).SelectMany(static i =>
        {
            var island = Landscape.At(i).Islands.Landmark;
            var landmark = Landscape.LandmarkAt(i);
            // Five columns and, for 30 landmarks, six rows, counted from the middle column. Index
            // 8 is in column 3 of row 1, so x is (3 - 2) * 210 = 210 and y is 770 - 310 = 460.
            var position = new Vector2((i % 5 - 2) * 210, 770 - i / 5 * 310);
            // Landmarks are scaled by .6, so .3 of the height is half of what is shown; the
            // island's center lies another 35 beyond that.
            return new Stagenode[]
            {
                new("Island", Rect.Around(position - new Vector2(0, landmark.Height * .3f + 35), Islands.LandmarkSize * .6f)) { new Picture(island) },
                new("Landmark", Rect.Around(position, landmark.Size * .6f)) { new Picture(landmark.Sprite) },
            };
        }),
    ];

    private sealed class CentersMap(MapDisplay map, float centerX, LevelOutcome? wonLevel) : Stagelet
    {
        /// <summary>
        /// The receivers have to be set before Play, which needs somewhere to send the stars. They
        /// are looked up through a lambda, on this same node, so StarCounter must stay beside this
        /// stagelet.
        /// </summary>
        protected override void Start()
        {
            map.CenterOn(centerX);
            map.WonAnimation.StarReceivers = () => [Node.Get<StarCounter>()];
            if (wonLevel != null) map.WonAnimation.Play(wonLevel);
        }
    }

    /// <summary>Replaces the star counter of the wallet.</summary>
    private sealed class StarCounter : Stagelet, IStarReceiver
    {
        public bool IsAvailable => true;
        public Stagenode GetTransform() => Node;
        /// <summary>
        /// Arriving stars change nothing here, because the counter only lends its node to the
        /// animation.
        /// </summary>
        public void AddStar(Star star) { }
        public void SetUpStars(IReadOnlyList<Star> stars) { }
    }
}
