using System.Numerics;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>Gathers the captured stones halfway between both pits. They hover there for a moment, and then shoot into the store.</summary>
internal static class CaptureMove
{
    private const float GatheringRadius = .3f, GatheringDistance = .38f;
    private const int MaxAttempts = 30;

    public static void Show(StoneAnimator animator, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not CaptureMoveData capture)
        {
            Log.Error("Invalid capture data - expecting CaptureMoveData");
            return;
        }
        var board = animator.Board;
        List<string> stones =
        [
            .. board.ReleaseAllStoneAgentsForSlot(capture.LandingSlotIndex),
            .. board.ReleaseAllStoneAgentsForSlot(capture.OppositeSlotIndex),
        ];
        if (stones.Count == 0)
        {
            Log.Warning("No stones to capture");
            return;
        }

        var center = (board.GetSlotPosition(capture.LandingSlotIndex) + board.GetSlotPosition(capture.OppositeSlotIndex)) / 2;
        var places = ScatterAround(center, stones.Count);
        foreach (var (i, agent) in animator.TakeAgents(stones))
            agent.SetAction(new SimplifiedCaptureSequenceAction(board, places[i], capture.StoreSlotIndex, animator.Speed));
    }

    /// <summary>
    /// Returns positions in a circle that grows with the number of stones, so that each one stays visible. When the circle is full, the remaining
    /// stones form a ring near its edge.
    /// </summary>
    private static List<Vector2> ScatterAround(Vector2 center, int count)
    {
        if (count == 1) return [center];
        var radius = GatheringRadius * MathF.Sqrt(count);
        List<Vector2> places = [];
        for (var i = 0; i < count; i++)
        {
            var placeOnRing = GetPlace(center, MathF.Tau * i / count, radius * .8f);
            places.Add(FindFreePlace(center, radius, places) ?? placeOnRing);
        }
        return places;
    }

    /// <summary>Returns a random position in the circle with enough distance to all others, or null if it finds none.</summary>
    private static Vector2? FindFreePlace(Vector2 center, float radius, List<Vector2> takenPlaces)
    {
        for (var attempt = 0; attempt < MaxAttempts; attempt++)
        {
            var place = GetPlace(center, CosmeticRandom(0, MathF.Tau), CosmeticRandom(0, radius));
            if (takenPlaces.TrueForAll(other => Vector2.Distance(place, other) >= GatheringDistance)) return place;
        }
        return null;
    }

    private static Vector2 GetPlace(Vector2 center, float angle, float distance)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return center + distance * new Vector2(cos, sin);
    }
}
