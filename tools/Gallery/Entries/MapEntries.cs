using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Flow;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Map;
using Varnolo.Ui.Widgets;
using static Varnolo.Art.Grid;

namespace Gallery;

/// <summary>The map of all levels: its landscapes, a wide window, and the way home from a won level.</summary>
static class MapEntries
{
    /// <summary>Somebody who has come to a level, with this and that star on the way.</summary>
    internal sealed class Way(int next, int? nextChest = null) : INodeSaveDataProvider
    {
        private static readonly int[] Stars = [3, 2, 3, 1, 3, 2, 3, 3, 1, 3, 4, 3, 2, 5];

        public int MaxPlayerProgress { get; set; } = next;
        public int NextBossChest { get; set; } = nextChest ?? (next + 9) / 10 * 10;
        public int GetRank(int level) => level < MaxPlayerProgress ? Stars[(level - 1) % 10 == 0 ? 0 : level % Stars.Length] : 0;

        public ChestNodeState GetChestState(int level) => level == NextBossChest && level < MaxPlayerProgress ? ChestNodeState.Available
            : level < NextBossChest ? ChestNodeState.Completed : ChestNodeState.Locked;
    }

    public static readonly Entry[] All =
    [
        .. Landscape.All.Select(static (landscape, i) => new Entry($"map-{landscape.Id.ToLowerInvariant()}", $"the map's landscape {i + 1}", () => Map(i * 50 + 26))),
        new("map-chest", "a boss is beaten, and the chest waits", static () => Map(31, 30)),
    ];

    internal static IEnumerable<Stagenode> Map(int next, int? nextChest = null)
    {
        var way = new Way(next, nextChest);
        var map = new MapDisplay(new(() => way)) { Portrait = PortraitArt.Portrait(Character.You, Palette.Sun) };
        yield return map.Build();
        yield return ScreenEntries.BuildWallet().At(Margin, Margin);
        yield return new RoundButton(IconArt.Settings).At(944, Top);
        yield return PlaceBar.ShowAll("MAP");
        yield return new Stagenode("Start") { new CentersMap(map, MapPlaces.MiddleOf(MapPlaces.SegmentOf(nextChest ?? next))) };
    }

    private sealed class CentersMap(MapDisplay map, float place) : Stagelet
    {
        protected override void Start() => map.CenterOn(place);
    }
}
