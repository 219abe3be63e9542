using System.Numerics;
using Varnolo.Art;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Map;

/// <summary>The positions of everything on the strip of islands that scrolls across the map. X starts at its left end, Y at its centre line.</summary>
public static class MapPositions
{
    public const int MaxLevel = SagaProgression.LastLevel;
    public const int Segments = MaxLevel / Road.Levels;
    public const float Length = Segments * Road.Width;

    /// <summary>The scale of the strip. It's slightly reduced, to leave room above for the buttons of events and offers.</summary>
    public const float Scale = .88f;

    public const float FaceSize = 136;

    /// <summary>The offsets of a boss and its chest from their island. The boss is off-centre to make room for the chest.</summary>
    internal static readonly Vector2 BossOffset = new(-46, 0), ChestOffset = new(84, 20);

    /// <summary>The position of the portal, at the end of the road after the last level.</summary>
    internal static readonly Vector2 Portal = new(Length - 160, 150);

    /// <summary>The position of the marker if the portal is the next goal. It's lower than for a level, because the portal is larger.</summary>
    internal static readonly Vector2 BelowPortal = Portal - new Vector2(0, 48);

    public static int SegmentOf(int level) => (Math.Clamp(level, 1, MaxLevel) - 1) / Road.Levels;

    /// <param name="place">A position on the strip.</param>
    /// <returns>The index of the segment. The fraction is the position within the segment.</returns>
    public static float SegmentAt(float place) => Math.Clamp(place / Road.Width, 0, Segments - 1);

    public static bool IsBoss(int level) => level % Road.Levels == 0;

    /// <summary>Whether the segment's road is mirrored. This applies to every third segment.</summary>
    public static bool IsFlipped(int segment) => segment % 3 == 1;

    public static float MiddleOf(int segment) => (segment + .5f) * Road.Width;

    /// <summary>The position of a level's island.</summary>
    public static Vector2 IslandOf(int level)
    {
        var segment = SegmentOf(level);
        return Road.Island((level - 1) % Road.Levels, IsFlipped(segment)) + new Vector2(MiddleOf(segment), 0);
    }

    /// <summary>The position of the player's face beside the next goal.</summary>
    public static Vector2 FaceOf(NextGoal next)
    {
        const float End = Length - FaceSize / 2 - 16;
        var level = next.Level;
        var island = IslandOf(level);
        if (next.IsPortal) return Portal + new Vector2(-180, 20);
        // The last chest is so close to the end of the map that the face has to move towards it.
        if (next.IsChest) return new(Math.Min(island.X + 170, End), island.Y + 120);
        var distance = IsBoss(level) ? 190 : 146;
        // The face may have to be on the left because the map ends too soon on the right.
        var isAtLeft = Road.HasFaceAtLeft((level - 1) % Road.Levels, IsFlipped(SegmentOf(level))) || island.X + distance > End;
        return island + new Vector2(isAtLeft ? -distance : distance, 60);
    }
}
