using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>A hammer breaks the piggy bank, and its gems leap out.</summary>
internal sealed class PiggyBankBreakPopup(int gems, Action close) : Stagelet
{
    private const float Side = 560, Hit = .62f;

    private static readonly Clip Blow = new(
        new(ClipProperty.Rotation, new(new(0, -10), new(.3f, 16), new(.46f, 20), new(Hit, -62, -1100, 0), new(.74f, -48), new(1, -52))),
        new(ClipProperty.Opacity, new(new(0, 0), new(.15f, 1), new(.85f, 1), new(1, 0))));

    /// <summary>It knows what is coming.</summary>
    private static readonly Clip Fear = new(
        new(ClipProperty.X, new(new(0, 0), new(.2f, 0), new(.26f, -7), new(.32f, 7), new(.38f, -7), new(.44f, 7), new(.5f, -5), new(.56f, 0))),
        new(ClipProperty.ScaleY, new(new(0, 1), new(.3f, .95f), new(Hit, .9f))));

    private static readonly ParticleStyle Gems = new([GemArt.Gem])
    {
        Life = new(.9f, 1.5f), Size = new(44, 92), Speed = new(800, 1900), Direction = new(40, 140), Gravity = new(0, -2600), AlphaOverLife = new(new(0, 1), new(.85f, 1), new(1, 0)),
    };

    private static readonly ParticleStyle Dust = new(EffectArt.Spark)
    {
        Life = new(.4f, .9f), Size = new(16, 44), Speed = new(300, 1100), Direction = new(0, 360), Colors = [Color.Hex(0xFFE9A8), Color.White, Color.Hex(0xFFB8D0)], AlphaOverLife = new(new(0, 1), new(1, 0)),
    };

    private readonly ClipPlayer _hammer = new(Blow), _fear = new(Fear), _prizeMotion = new(Motions.Pop);
    private readonly ParticleSystem _gems = new(Gems, 40) { Burst = 26 }, _dust = new(Dust, 40) { Burst = 30 };
    private readonly Noise _swing = new(ResultSounds.ChestShake), _burst = new(ResultSounds.ChestOpen), _reward = new(UiSounds.Reward);
    private readonly Stagenode _pig = new("Pig", Rect.Around(0, 0, Side, Side)), _pieces = new("Pieces", Rect.Around(0, 0, Side, Side)) { Active = false }, _prize = new("Prize") { Active = false };

    public Stagenode Build()
    {
        _pig.Add(new Picture(PiggyArt.Pig));
        _pig.Add(_fear);
        _pieces.Add(PiggyArt.Pieces.Select(static (piece, i) => new Stagenode("Piece") { new Picture(piece), new ClipPlayer(Fly(i)) }.Fill()));
        _prize.Add(_prizeMotion);
        _prize.Add(new Stagenode("Light", Rect.Around(0, 60, 900, 900)) { new Picture(HaloArt.Glow) { Color = Color.Hex(0xB79BFF, .6f) } });
        _prize.Add(new Stagenode("Gem", Rect.Around(0, 100, 360, 360)) { new Picture(GemArt.Gem) });
        _prize.Add(new Stagenode("Amount", Rect.Around(0, -170, 800, 150)) { new Label($"+{Numbers.Write(gems)}", Words.Bold(Words.Headline)) });
        _prize.Add(new MainButton("COLLECT", close).In(Rect.Around(0, -420, 512, 152)));

        var hammer = new Stagenode("Hammer", Rect.Around(default, new(460))) { new Picture(PiggyArt.Hammer), _hammer };
        // It turns where it is held.
        (hammer.Pivot, hammer.Position) = (new(.5f, 0), new(-330, 60));
        return new Stagenode("Break")
        {
            this, _pig, _pieces,
            new Stagenode("Gems", Rect.Around(0, 0, 200, 60)) { _gems },
            new Stagenode("Dust", Rect.Around(0, 60, 200, 100)) { _dust },
            _prize.Fill(), hammer,
        }.Fill();
    }

    protected override void Start() => StartRoutine(Break());

    /// <summary>The upper pieces fly higher, each to its own side.</summary>
    private static Clip Fly(int piece)
    {
        var (side, height) = (piece is 0 or 3 ? -1 : 1, piece < 2 ? 420 : 160);
        return new(
            new(ClipProperty.X, Curve.Between(0, side * 620, .9f)),
            new(ClipProperty.Y, new(new(0, 0, 0, height * 5), new(.35f, height), new(.9f, -1300, -3600, 0))),
            new(ClipProperty.Rotation, Curve.Between(0, side * -240, .9f)),
            new(ClipProperty.Opacity, new(new(0, 1), new(.7f, 1), new(.9f, 0))));
    }

    private IEnumerator Break()
    {
        yield return Wait.Seconds(.3f);
        _hammer.Play();
        _fear.Play();
        _swing.Play();
        yield return Wait.Seconds(Hit);
        (_pig.Active, _pieces.Active) = (false, true);
        foreach (var piece in _pieces.Children) piece.Get<ClipPlayer>()!.Play();
        _gems.Play();
        _dust.Play();
        _burst.Play();
        yield return Wait.Seconds(.55f);
        _prize.Active = true;
        _prizeMotion.Play();
        _reward.Play();
    }
}
