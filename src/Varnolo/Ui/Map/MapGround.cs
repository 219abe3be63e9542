using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Map;

/// <summary>How far the road is lit: up to which level, and what share of the section leading to that level, from 0 to 1.</summary>
internal readonly record struct LitRoad(int Level, float Share = 1)
{
    /// <summary>Whether the level itself is lit, not just a part of the section that leads to it.</summary>
    public bool ReachesLevel => Share >= 1;

    /// <summary>Returns a road that is lit up to the next level. If a chest must be opened first, it's only lit up to the last level won.</summary>
    public static LitRoad Of(INodeSaveDataProvider progress)
    {
        var nextLevel = progress.MaxPlayerProgress;
        return new(NextGoal.Of(progress).IsChest ? nextLevel - 1 : nextLevel);
    }

    /// <summary>Whether a point of the road is lit.</summary>
    /// <param name="level">The level to which the point's section leads.</param>
    /// <param name="share">How far the point is along that section, from 0 to 1.</param>
    public bool Includes(int level, float share) => level < Level || (level == Level && share <= Share);
}

/// <summary>Draws what is below the stones of a segment: its landmark, the islands and the road.</summary>
internal sealed class MapGround(NodesPool pool) : Graphic
{
    internal static readonly Vector2 BeadSize = new(26, 26);

    /// <summary>How far the centre of each kind of island is below the stone on it, in canvas pixels.</summary>
    private const float BossDepth = 124, NextDepth = 118, PlainDepth = 99;

    /// <summary>How far the centre of a landmark's island is below the landmark's lower edge.</summary>
    private const float LandmarkDepth = 58;

    /// <summary>How far the first landmark is moved in from the edge of the map.</summary>
    private const float FirstLandmarkShift = 40;

    /// <summary>The positions of the stones. Each level of the segment has a stone on an island of its own.</summary>
    private readonly Vector2[] _stones = new Vector2[Road.Levels];
    private readonly List<Bead> _beads = [];
    private int _segment;
    private LitRoad _litRoad;

    public void SetUp(int segment, LitRoad lit)
    {
        _segment = segment;
        for (var i = 0; i < _stones.Length; i++) _stones[i] = Road.Island(i, MapPositions.IsFlipped(segment));
        Light(lit);
        LayBeads();
    }

    /// <summary>Lights the road up to a point. Islands before that look as if the player has reached them.</summary>
    public void Light(LitRoad lit)
    {
        var hasNextLevelChanged = (_litRoad.Level, _litRoad.ReachesLevel) != (lit.Level, lit.ReachesLevel);
        _litRoad = lit;
        // The large button below the next level covers some of the beads, which are left out.
        if (hasNextLevelChanged) LayBeads();
    }

    protected override void Draw(DrawList list)
    {
        var sprites = Landscape.At(_segment).Islands;
        var landmark = Landscape.LandmarkAt(_segment);
        var landmarkPosition = Road.Landmark(MapPositions.IsFlipped(_segment));
        if (_segment == 0) landmarkPosition.X += FirstLandmarkShift;
        Show(sprites.Landmark, landmarkPosition - new Vector2(0, landmark.Height / 2 + LandmarkDepth), Islands.LandmarkSize);
        Show(landmark.Sprite, landmarkPosition, landmark.Size);

        for (var i = 0; i < _stones.Length; i++)
        {
            if (IsBoss(i)) Show(sprites.Boss, _stones[i] - new Vector2(0, BossDepth), Islands.BossSize);
            else if (IsNext(i)) Show(sprites.Next, _stones[i] - new Vector2(0, NextDepth + pool.Dip), Islands.NextSize);
            else
            {
                var variants = LevelOf(i) < _litRoad.Level ? sprites.Reached : sprites.Unreached;
                // The plant of the first variant is on the left, that of the second on the right.
                var variant = Road.HasPlantAtLeft(i) ? 0 : 1;
                Show(variants[variant], _stones[i] - new Vector2(0, PlainDepth), Islands.PlainSize);
            }
        }
        foreach (var bead in _beads)
        {
            var isLit = _litRoad.Includes(LevelOf(bead.Island), bead.Progress);
            Show(isLit ? IslandArt.Bead : IslandArt.Hollow, bead.Place, BeadSize);
        }

        void Show(Sprite sprite, Vector2 place, Vector2 size) => list.Sprite(sprite, Rect.Around(place, size), Color.White);
    }

    private int LevelOf(int island) => _segment * Road.Levels + island + 1;

    private static bool IsBoss(int island) => island == Road.Levels - 1;

    /// <summary>Whether the island belongs to the next level. There is none while the road is still being lit.</summary>
    private bool IsNext(int island) => _litRoad.ReachesLevel && LevelOf(island) == _litRoad.Level;

    /// <summary>Adds the beads of the road, except those covered by a stone or button and those beyond the ends of the map.</summary>
    private void LayBeads()
    {
        _beads.Clear();
        foreach (var bead in Road.Beads(MapPositions.IsFlipped(_segment)))
            if (LevelOf(bead.Island) is > 1 and <= MapPositions.MaxLevel && !IsCovered(bead.Place)) _beads.Add(bead);
    }

    private bool IsCovered(Vector2 place)
    {
        for (var i = 0; i < _stones.Length; i++)
        {
            var (halfWidth, above, below) = GetCoveredArea(i);
            var offset = place - _stones[i];
            if (MathF.Abs(offset.X) < halfWidth && offset.Y < above && offset.Y > -below) return true;
        }
        return false;
    }

    /// <summary>Returns how far the stone of an island and what belongs to it reach to either side, upwards and downwards.</summary>
    private (float HalfWidth, float Above, float Below) GetCoveredArea(int island)
    {
        if (IsBoss(island)) return (150, 112, 96);
        // The large button is below the next level.
        if (IsNext(island)) return (140, 84, 214);
        return (84, 66, 88);
    }
}
