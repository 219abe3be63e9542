using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Three stones that hop in turn while the player has to wait.</summary>
public sealed class WaitingStones : Widget
{
    private const float StoneSize = 64, Spacing = 96, HopHeight = 36, Delay = .16f, CycleSeconds = 1.1f;

    public override Vector2 PreferredSize => new(3 * Spacing, StoneSize + HopHeight);

    protected override void Build() => Node.Add(Enumerable.Range(0, 3).Select(static i =>
    {
        var hopStart = i * Delay;
        // The first stone hops at once. The others stay on the ground until it's their turn.
        CurveKey[] firstKeys = i == 0 ? [new(0, 0)] : [new(0, 0), new(hopStart, 0)];
        var hop = new Curve([.. firstKeys, new(hopStart + .17f, HopHeight), new(hopStart + .34f, 0), new(CycleSeconds, 0)]);
        var clip = new Clip(new ClipTrack(ClipProperty.Y, hop)) { Loops = true };
        return new Stagenode("Place", Rect.Around((i - 1) * Spacing, -HopHeight / 2, StoneSize, StoneSize))
        {
            new Stagenode("Stone") { new Picture(StoneArt.Glass[i]), new ClipPlayer(clip) { PlaysOnEnable = true } }.Fill(),
        };
    }));
}
