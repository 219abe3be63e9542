/*
 * Defines particle styles and clips once and assembles them into effects. The effects for
 * captures, incinerating and swapping are molds in All, keyed by move or boost type; VFXAgent.Play
 * can instantiate such a mold and watch its particles and clips until they end. Confetti, sparks
 * and trails come from public builders, which return a particle system for the caller to place.
 * Everything in the molds plays on enable and ends by itself, well within VFXAgent's limit of 5
 * seconds.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Engine;
using Varnolo.Ui.Widgets;

namespace Varnolo.Boards.Effects;

/// <summary>Builds the effects for moves and boosts. They're short and play once.</summary>
public static class EffectMolds
{
    /// <summary>
    /// Static fields are initialised from top to bottom, so the colours and curves must stay above
    /// the styles that use them. Further down, the styles would copy unset values.
    /// </summary>
    private static readonly Color[] GoldColors = [Palette.Sun, Color.Hex(0xFFE9A8), Color.White];
    private static readonly Color[] FireColors = [Color.Hex(0xFFD24A), Color.Hex(0xFF8A2B), Color.Hex(0xF2452E)];
    private static readonly Color[] ConfettiColors = [.. Palette.Stones.Select(static colour => (Color)colour)];

    /// <summary>
    /// Stays at 1 for the first 55% of a life, then falls to 0. A spark that lives .8 s starts to
    /// fade after .44 s.
    /// </summary>
    private static readonly Curve SlowEnd = Curve.Through((0, 1), (.55f, 1), (1, 0));
    /// <summary>
    /// Starts at 40% of the size, peaks at 35% of the life and shrinks to 30%, so flames flare up
    /// and die down.
    /// </summary>
    private static readonly Curve Swell = new(new CurveKey(0, .4f, InSlope: 3, OutSlope: 3), new CurveKey(.35f, 1), new CurveKey(1, .3f));

    /// <summary>
    /// BuildTrail copies this style and replaces only some values, so a change to Drag, Spin or
    /// AlphaOverLife also changes the trails of stones.
    /// </summary>
    private static readonly ParticleStyle Sparks = new(EffectArt.Spark)
    {
        Life = new(.35f, .8f),
        Size = new(22, 54),
        Speed = new(160, 620),
        Drag = 3.2f,
        Spin = new(-160, 160),
        Colors = GoldColors,
        AlphaOverLife = SlowEnd,
    };

    /// <summary>
    /// Directions centre on 90, which is straight up: flames stay within 25 degrees of it, embers
    /// within 40 and smoke within 20.
    /// </summary>
    private static readonly ParticleStyle Fire = new(EffectArt.Flame)
    {
        Life = new(.3f, .65f),
        Size = new(50, 110),
        Speed = new(90, 330),
        Direction = new(65, 115),
        Colors = FireColors,
        SizeOverLife = Swell,
        AlphaOverLife = SlowEnd,
    };

    private static readonly ParticleStyle Embers = new(EffectArt.Puff)
    {
        Life = new(.5f, 1.1f),
        Size = new(7, 17),
        Speed = new(200, 560),
        Direction = new(50, 130),
        Drag = 1.4f,
        Colors = FireColors,
        AlphaOverLife = SlowEnd,
    };

    private static readonly ParticleStyle Smoke = new(EffectArt.Puff)
    {
        Life = new(.7f, 1.2f),
        Size = new(80, 150),
        Speed = new(70, 190),
        Direction = new(70, 110),
        Colors = [Color.Hex(0x4A3D66, .42f), Color.Hex(0x6B5A86, .34f)],
        SizeOverLife = Curve.Through((0, .35f), (1, 1)),
        AlphaOverLife = Curve.Through((0, 0), (.25f, 1), (1, 0)),
    };

    /// <summary>
    /// Unlike the effects in the molds, BuildConfetti doesn't set PlaysOnEnable, so its caller
    /// decides when the burst starts.
    /// </summary>
    private static readonly ParticleStyle Confetti = new(EffectArt.Paper)
    {
        Life = new(2, 3.6f),
        Size = new(24, 44),
        Aspect = .55f,
        Speed = new(1400, 5200),
        Direction = new(60, 120),
        Drag = 2.4f,
        Gravity = new(0, -900),
        Spin = new(-200, 200),
        Tumble = new(.5f, 1.6f),
        Colors = ConfettiColors,
        AlphaOverLife = Curve.Through((0, 1), (.8f, 1), (1, 0)),
    };

    private static readonly Clip Ring = new(
        new ClipTrack(ClipProperty.Scale, Curve.Between(.3f, 1.5f, .45f, Curve.EaseOut)),
        new ClipTrack(ClipProperty.Opacity, Curve.Between(.9f, 0, .45f)));

    /// <summary>
    /// The tracks all end at .75 s, when the alpha reaches 0, so the arrows vanish while they still
    /// turn and shrink.
    /// </summary>
    private static readonly Clip Turn = new(
        new ClipTrack(ClipProperty.Rotation, Curve.Between(60, -250, .75f)),
        new ClipTrack(ClipProperty.Scale, Curve.Through((0, .5f), (.25f, 1.06f), (.6f, 1), (.75f, .85f))),
        new ClipTrack(ClipProperty.Alpha, Curve.Through((0, 0), (.12f, 1), (.55f, 1), (.75f, 0))));

    /// <summary>
    /// Takes methods instead of finished nodes, so that a mold can build a fresh node for each
    /// effect.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, Stagemold> All = new Dictionary<string, Stagemold>
    {
        [MoveType.Capture] = new(BuildCapture),
        [BoostType.Incinerate] = new(BuildIncinerate),
        [BoostType.Swap] = new(BuildSwap),
    };

    /// <summary>Confetti thrown up from below for the winner.</summary>
    public static ParticleSystem BuildConfetti() => new(Confetti, capacity: 160) { Burst = 150 };

    /// <summary>Returns a node that throws confetti over the whole window.</summary>
    public static Stagenode PlaceConfetti(ParticleSystem confetti) => new("Confetti", Rect.Around(0, -920, 800, 40))
    {
        new ResizesInWideWindows(static window => Rect.Around(0, -920, .75f * window.Width, 40)), confetti,
    };

    /// <summary>Golden sparks for a reward.</summary>
    public static ParticleSystem BuildSparks(int number) => new(Sparks, number) { Burst = number, PlaysOnEnable = true };

    /// <summary>The trail of a fast stone.</summary>
    public static ParticleSystem BuildTrail(Color colour) => new(Sparks with
    {
        Life = new(.12f, .3f), Size = new(16, 34), Speed = new(0, 60), Colors = [colour], LeavesTrail = true,
    }, capacity: 24) { Rate = 60, PlaysOnEnable = true };

    private static Stagenode BuildCapture() => new("Capture")
    {
        new Stagenode("Ring", Rect.Around(0, 0, 260, 260))
        {
            new Picture(HaloArt.Ripple) { Color = Palette.Sun },
            new ClipPlayer(Ring) { PlaysOnEnable = true },
        },
        new Stagenode("Sparks", Rect.Around(0, 0, 40, 40)) { BuildSparks(26) },
    };

    /// <summary>
    /// Each capacity exceeds rate times duration, so no particle is lost: 20 * .55 = 11 of 24 for
    /// smoke, 85 * .6 = 51 of 64 for fire, 45 * .6 = 27 of 40 for embers.
    /// </summary>
    private static Stagenode BuildIncinerate() => new("Incinerate")
    {
        new Stagenode("Smoke", Rect.Around(0, 30, 110, 30)) { new ParticleSystem(Smoke, 24) { Rate = 20, Duration = .55f, PlaysOnEnable = true } },
        new Stagenode("Fire", Rect.Around(0, -24, 120, 50)) { new ParticleSystem(Fire, 64) { Rate = 85, Duration = .6f, PlaysOnEnable = true } },
        new Stagenode("Embers", Rect.Around(0, -10, 120, 30)) { new ParticleSystem(Embers, 40) { Rate = 45, Duration = .6f, PlaysOnEnable = true } },
    };

    private static Stagenode BuildSwap()
    {
        var backArrow = new Stagenode("Back") { new Picture(EffectArt.Swirl) { Color = Palette.Lilac } }.Fill();
        // Half a turn makes the same picture point the other way. The clip turns the parent, so
        // the arrows stay opposite each other.
        backArrow.Rotation = 180;
        return new("Swap")
        {
            new Stagenode("Arrows", Rect.Around(0, 0, 330, 330))
            {
                new Group(),
                new ClipPlayer(Turn) { PlaysOnEnable = true },
                new Stagenode("There") { new Picture(EffectArt.Swirl) { Color = Palette.Player } }.Fill(),
                backArrow,
            },
        };
    }
}
