using System.Numerics;
using Varnolo.Art;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Map;

/// <summary>Where everything lies on the strip: x from its left end, y from its middle.</summary>
public static class MapPlaces
{
    public const int MaxLevel = SagaProgression.LastLevel;
    public const int Segments = MaxLevel / Road.Levels;
    public const float Length = Segments * Road.Width;

    /// <summary>It is shown a little smaller than it is drawn: above it the buttons of events and offers have a row of their own.</summary>
    public const float Scale = .88f;

    public const float FaceSize = 136;

    /// <summary>A boss stands a little aside, to leave room for the chest.</summary>
    internal static readonly Vector2 BossOffset = new(-46, 0), ChestOffset = new(84, 20);

    /// <summary>Where the road leaves the last segment.</summary>
    internal static readonly Vector2 Portal = new(Length - 160, 150);

    /// <summary>The mark of what is to be done next hangs a little lower there: the portal is larger than a stone.</summary>
    internal static readonly Vector2 BelowPortal = Portal - new Vector2(0, 48);

    public static int SegmentOf(int level) => (Math.Clamp(level, 1, MaxLevel) - 1) / Road.Levels;

    /// <param name="place">On the strip.</param>
    /// <returns>The segment there, and how far into it.</returns>
    public static float SegmentAt(float place) => Math.Clamp(place / Road.Width, 0, Segments - 1);

    public static bool IsBoss(int level) => level % Road.Levels == 0;

    /// <summary>Every third segment's road is mirrored.</summary>
    public static bool IsFlipped(int segment) => segment % 3 == 1;

    public static float MiddleOf(int segment) => (segment + .5f) * Road.Width;

    /// <summary>A level's island.</summary>
    public static Vector2 IslandOf(int level)
    {
        var segment = SegmentOf(level);
        return Road.Island((level - 1) % Road.Levels, IsFlipped(segment)) + new Vector2(MiddleOf(segment), 0);
    }

    /// <summary>Where the face stands beside the next thing to do.</summary>
    public static Vector2 FaceOf(NextThing next)
    {
        var level = next.Level;
        var island = IslandOf(next.Level);
        if (next.IsPortal) return Portal + new Vector2(-180, 20);
        if (next.IsChest) return island + new Vector2(170, 120);
        var side = Road.HasFaceAtLeft((level - 1) % Road.Levels, IsFlipped(SegmentOf(level))) ? -1 : 1;
        // Beside the last level but one there is hardly room for it.
        return new(Math.Min(island.X + side * (IsBoss(level) ? 190 : 146), Length - FaceSize / 2), island.Y + 60);
    }
}
