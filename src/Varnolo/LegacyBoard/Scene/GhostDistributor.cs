using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Stones;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>Pale stones that show where the real ones would land. They have no effect on the board.</summary>
internal sealed class GhostDistributor
{
    private const float FlightSeconds = .45f, Stagger = .07f, GhostAlpha = .45f, FadeSeconds = .5f;

    /// <summary>The distance between the stones in a slot, in canvas pixels.</summary>
    private const float Distance = 30;

    private readonly Group _group = new() { CatchesInput = false };
    private readonly ClipPlayer _motion = new();

    public GhostDistributor() => Node = new("Ghosts") { _group, _motion };

    public Stagenode Node { get; }

    /// <param name="flights">Start and end positions, in scene units.</param>
    public Callback ReplicateGhost(IReadOnlyList<(Vector2 From, Vector2 To)> flights)
    {
        Clear();
        Node.SiblingIndex = int.MaxValue;
        _motion.Pose(Fade(GhostAlpha, GhostAlpha));
        for (var i = 0; i < flights.Count; i++)
        {
            // Spread the stones around the slot's centre in a grid of three by three.
            var placeInGrid = new Vector2(i % 3 - 1, i / 3 % 3 - 1);
            var from = flights[i].From * Canvas.PixelsPerUnit;
            var to = flights[i].To * Canvas.PixelsPerUnit + placeInGrid * Distance;
            var flightClip = new Clip(Track(ClipProperty.X, from.X, to.X, i), Track(ClipProperty.Y, from.Y, to.Y, i));
            Node.Add(new Stagenode("Ghost", Rect.Around(from, new(StoneSkin.Width)))
            {
                new Picture(StoneArt.Glass[i % StoneArt.Glass.Length]),
                new ClipPlayer(flightClip) { PlaysOnEnable = true },
            });
        }
        return flights.Count == 0 ? Callback.Instant : Callback.After(FlightSeconds + Stagger * flights.Count);
    }

    /// <summary>Fades the pale stones out.</summary>
    public void Revert()
    {
        if (Node.Children.Count > 0) _motion.Play(Fade(GhostAlpha, 0), ended: _ => Clear());
    }

    public void Clear()
    {
        foreach (var ghost in Node.Children.ToArray()) ghost.DestroyNow();
    }

    private static Clip Fade(float from, float to) => new(new ClipTrack(ClipProperty.Alpha, Curve.Between(from, to, FadeSeconds)));

    private static ClipTrack Track(ClipProperty property, float from, float to, int index) =>
        new(property, Curve.Through((0, from), (index * Stagger, from), (index * Stagger + FlightSeconds, to)));
}
