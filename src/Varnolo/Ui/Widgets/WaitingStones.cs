using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Three stones that hop in turn while the player has to wait.</summary>
public sealed class WaitingStones : Widget
{
    private const float Side = 64, Step = 96, Hop = 36, Turn = .16f, Round = 1.1f;

    public override Vector2 PreferredSize => new(3 * Step, Side + Hop);

    protected override void Build() => Node.Add(Enumerable.Range(0, 3).Select(static i =>
    {
        var up = i * Turn;
        CurveKey[] start = i == 0 ? [new(0, 0)] : [new(0, 0), new(up, 0)];
        var clip = new Clip(new ClipTrack(ClipProperty.Y, new([.. start, new(up + .17f, Hop), new(up + .34f, 0), new(Round, 0)]))) { Loops = true };
        return new Stagenode("Place", Rect.Around((i - 1) * Step, -Hop / 2, Side, Side))
        {
            new Stagenode("Stone") { new Picture(StoneArt.Glass[i]), new ClipPlayer(clip) { PlaysOnEnable = true } }.Fill(),
        };
    }));
}
