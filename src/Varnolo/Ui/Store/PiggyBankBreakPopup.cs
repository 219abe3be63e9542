using System.Collections;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows a hammer breaking the piggy bank. The first blow cracks it, and the second releases the gems. A tap skips to the gems.</summary>
internal sealed class PiggyBankBreakPopup(int gems, Action close) : Stagelet
{
    private const float Side = 560;
    private const int Left = -1, Right = 1;

    /// <summary>The times at which the hammer hits, and at which the pig is flattest after the first hit, in seconds.</summary>
    private const float FirstHit = .44f, Flattest = .5f, SecondHit = 1.34f;

    // Each key of a curve is a time in seconds and a value. Each track has a line for every movement.

    /// <summary>Swings the hammer to the left around the end of its handle. It is horizontal when it hits, and sinks with the pig's back.</summary>
    private static readonly Clip Blows = new(
        new ClipTrack(ClipProperty.Rotation, new Curve(
            new(0, 24), new(.24f, -16), new(.32f, -18), // raises the hammer
            new(FirstHit, 90, InSlope: 1500), new(Flattest, 90), // hits
            new(.6f, 66), new(.68f, 70), // bounces
            new(1, -26), new(1.2f, -30), // raises it higher
            new(SecondHit, 92, InSlope: 1900), new(1.5f, 96))), // hits again
        new ClipTrack(ClipProperty.X, new Curve(
            new(0, 260), new(.24f, 250),
            new(FirstHit, 330), new(.66f, 330),
            new(1, 210), new(1.2f, 200),
            new(SecondHit, 330))),
        new ClipTrack(ClipProperty.Y, new Curve(
            new(0, 460), new(.24f, 430),
            new(FirstHit, 352, InSlope: -700, OutSlope: -2400), new(Flattest, 245),
            new(.68f, 372),
            new(1, 470), new(1.2f, 480),
            new(SecondHit, 330), new(1.5f, 300))),
        new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 0), (.1f, 1), (SecondHit, 1), (1.5f, 0))));

    /// <summary>Moves the pig to the left and to the right in turn.</summary>
    private static IEnumerable<CurveKey> Tremble => Enumerable.Range(0, 11).Select(static i => new CurveKey(.78f + i * .05f, i % 2 == 0 ? -6 : 6));

    /// <summary>Squashes the pig, lets it spring back, and makes it tremble before the next blow.</summary>
    private static readonly Clip Squash = new(
        new ClipTrack(ClipProperty.ScaleY, new Curve(
            new(0, 1),
            new(FirstHit, 1, OutSlope: -5), new(Flattest, .78f), // is hit
            new(.6f, 1.08f), new(.7f, 1), // springs back
            new(1, 1), new(1.2f, .92f), new(SecondHit, .9f))), // ducks
        new ClipTrack(ClipProperty.ScaleX, new Curve(
            new(0, 1),
            new(FirstHit, 1, OutSlope: 3), new(Flattest, 1.14f),
            new(.6f, .96f), new(.7f, 1),
            new(SecondHit, 1.04f))),
        new ClipTrack(ClipProperty.X, new Curve([new(0, 0), new(.74f, 0), .. Tremble, new(SecondHit, 0)])));

    /// <summary>The flights of the pieces, in the order of <see cref="PiggyArt.Pieces"/>. The first two are the upper ones, and fly higher.</summary>
    private static readonly Clip[] Flights =
    [
        BuildFlight(Left, height: 420),
        BuildFlight(Right, height: 420),
        BuildFlight(Right, height: 160),
        BuildFlight(Left, height: 160),
    ];

    private static readonly Clip Flash = new(new ClipTrack(ClipProperty.Opacity, new Curve(new(0, 1), new(.08f, 1), new(.34f, 0))));

    private static readonly Clip Quake = new(new ClipTrack(ClipProperty.Y, new Curve(new(0, 0), new(.04f, -22), new(.1f, 14), new(.17f, -8), new(.26f, 0))));
    private static readonly Clip FadeIn = new(new ClipTrack(ClipProperty.Opacity, Curve.Between(0, .8f, .5f)));

    private static readonly ParticleStyle Gems = new([GemArt.Gem])
    {
        Life = new(1.1f, 1.6f), Size = new(52, 100), Speed = new(1000, 2300), Direction = new(52, 128), Gravity = new(0, -2700),
        AlphaOverLife = new(new(0, 1), new(.85f, 1), new(1, 0)),
    };

    private static readonly ParticleStyle Dust = new(EffectArt.Spark)
    {
        Life = new(.4f, .9f), Size = new(16, 44), Speed = new(300, 1100), Direction = new(0, 360),
        Colors = [Color.Hex(0xFFE9A8), Color.White, Color.Hex(0xFFB8D0)], AlphaOverLife = new(new(0, 1), new(1, 0)),
    };

    private readonly ClipPlayer _hammer = new(Blows);
    private readonly ClipPlayer _squash = new(Squash);
    private readonly ClipPlayer _flash = new(Flash);
    private readonly ClipPlayer _quake = new(Quake);
    private readonly ClipPlayer _raysFadeIn = new(FadeIn);
    private readonly ClipPlayer _arrival = new(Motions.Pop);
    private readonly ParticleSystem _gems = new(Gems, 60) { Burst = 28 };
    private readonly ParticleSystem _dust = new(Dust, 60) { Burst = 30 };
    private readonly Noise _knock = new(ResultSounds.ChestLand);
    private readonly Noise _burst = new(ResultSounds.ChestOpen);
    private readonly Picture _pigPicture = new(PiggyArt.Pig);
    private readonly GemCounter _amount = new();
    private readonly Stagenode _scene = new Stagenode("Scene").Fill();
    private readonly Stagenode _pig = new("Pig", Rect.Around(0, 0, Side, Side));
    private readonly Stagenode _pieces = new("Pieces", Rect.Around(0, 0, Side, Side)) { Active = false };
    private readonly Stagenode _collect = new("Collect", Rect.Around(0, -180, 512, 152)) { Active = false };
    private bool _isTapped;

    public Stagenode Build()
    {
        _pig.Add(_pigPicture);
        _pig.Add(_squash);
        // Squash the pig from above, so that its feet stay on the ground.
        _pig.Pivot = new(.5f, .1f);
        _pig.Position = new(0, -Side * .4f);
        _pieces.Add(PiggyArt.Pieces.Zip(Flights, BuildPiece));
        _collect.Add(_arrival);
        _collect.Add(new MainButton(Phrases.ButtonCollect, close).In(Rect.Around(0, 0, 512, 152)));

        var hammer = new Stagenode("Hammer", Rect.Around(default, new(420))) { new Picture(PiggyArt.Hammer), _hammer };
        hammer.Pivot = new(.5f, 0);
        hammer.Position = new(260, 460);
        _scene.Add(new MovesInWideWindows(from: Rect.Around(0, 290, 800, 1160), to: Rect.Around(0, 0, 1200, 1740)));
        _scene.Add(new Stagenode("Ground")
        {
            _quake, _pig, _pieces,
            new Stagenode("Flash", Rect.Around(0, 60, 1100, 1100)) { new Picture(HaloArt.Glow) { Color = new(1, 1, 1, 0) }, _flash },
            new Stagenode("Dust", Rect.Around(0, 100, 200, 100)) { _dust },
            new Stagenode("Gems", Rect.Around(0, 0, 260, 60)) { _gems },
            hammer,
        }.Fill());
        var amount = _amount.In(Rect.Around(0, 275, 680, 120));
        amount.Scale = new(1.8f);
        return new Stagenode("Break")
        {
            this,
            Cover.Build(() => _isTapped = true),
            new Stagenode("Rays") { new FillsWindow(), new Picture(BackdropArt.Rays) { Color = new(1, 1, 1, 0) }, _raysFadeIn },
            _scene,
            new Stagenode("Result") { new MovesInWideWindows(from: Rect.Around(0, 92, 800, 600), to: Rect.Around(0, 0, 1200, 900)), amount, _collect }.Fill(),
        }.Fill();
    }

    protected override void Start()
    {
        _hammer.Pose();
        _amount.Clear();
        // Paint the pieces ahead, so that the game doesn't stutter when the pig breaks.
        _scene.Add(Curtain.PaintAhead(
            PiggyArt.Pieces.Append(PiggyArt.Cracked).Select(static piece => new Stagenode("Piece", Rect.Around(0, 0, Side, Side)) { new Picture(piece) })));
        Node.Add(Curtain.PaintAhead(new Stagenode("Rays") { new FillsWindow(), new Picture(BackdropArt.Rays) }));
        StartRoutine(Break());
    }

    private static Stagenode BuildPiece(Sprite picture, Clip flight) => new Stagenode("Piece") { new Picture(picture), new ClipPlayer(flight) }.Fill();

    /// <summary>Throws a piece into the air and to one side, from where it falls off the screen.</summary>
    private static Clip BuildFlight(int direction, float height)
    {
        const float seconds = .9f;
        return new(
            new ClipTrack(ClipProperty.X, Curve.Between(0, direction * 620, seconds)),
            new ClipTrack(ClipProperty.Y, new Curve(
                new(0, 0, OutSlope: height * 5),
                new(.35f, height),
                new(seconds, -1300, InSlope: -3600))),
            new ClipTrack(ClipProperty.Rotation, Curve.Between(0, direction * -240, seconds)),
            new ClipTrack(ClipProperty.Opacity, Curve.Through((0, 1), (.7f, 1), (seconds, 0))));
    }

    private IEnumerator Break()
    {
        yield return Pause(.3f);
        _hammer.Play();
        _squash.Play();
        yield return Pause(FirstHit);
        _pigPicture.Sprite = PiggyArt.Cracked;
        _dust.Emit(10);
        _gems.Emit(2);
        _knock.Play();
        yield return Pause(SecondHit - FirstHit);

        // A tap may have skipped a part of the animation.
        _hammer.NormalizedTime = SecondHit / Blows.Duration;
        _pig.Active = false;
        _pieces.Active = true;
        foreach (var piece in _pieces.Children) piece.Get<ClipPlayer>()!.Play();
        _flash.Play();
        _quake.Play();
        _raysFadeIn.Play();
        _gems.Play();
        _dust.Play();
        _knock.Play();
        _burst.Play();
        yield return Wait.Seconds(.6f);
        _amount.Show(gems);
        yield return Wait.Seconds(.7f);
        _collect.Active = true;
        _arrival.Play();
    }

    private IEnumerator Pause(float seconds)
    {
        var end = Stage.Clock.Time + seconds;
        yield return Wait.Until(() => _isTapped || Stage.Clock.Time >= end);
    }
}
