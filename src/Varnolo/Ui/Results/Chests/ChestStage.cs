using System.Collections;
using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Results.Chests;

/// <summary>
/// Draws a chest that appears, shakes and bursts open. Its prizes are on <see cref="Cards"/>, so that they rise from behind the chest's front. Positions are
/// relative to the canvas.
/// </summary>
internal sealed class ChestStage : Stagelet
{
    public const float LandSeconds = .42f, ShakeSeconds = .8f, BurstSeconds = .4f, LeaveSeconds = .25f;

    private const float Side = 640, ClosedSide = 700;

    /// <summary>The centre of the chest, and of its opening.</summary>
    private static readonly Vector2 Center = Grid.Box(220, 1112, Side, Side).Center;
    public static readonly Vector2 Mouth = Grid.Box(220, 1290, Side, 100).Center;

    /// <summary>The colour of pictures that only become visible when their animation plays.</summary>
    private static readonly Color Hidden = new(1, 1, 1, 0);

    private static readonly Vector2 Ground = Center - new Vector2(0, 300), AboveScreen = Center + new Vector2(0, 1500);

    private static readonly Sprite GleamSprite = LightArt.Glow(new(0xFF, 0xC0, 0x58, 170), new(0xFF, 0x90, 0x40, 60), new(0xFF, 0x70, 0x30, 0));

    // The chest appears, shakes, bursts open, and leaves. Each key of a curve is a time in seconds and a value.

    private static readonly Clip Fall = new(
        new(ClipProperty.X, Curve.Between(AboveScreen.X, Center.X, LandSeconds, Curve.EaseOut)),
        new(ClipProperty.Y, Curve.Between(AboveScreen.Y, Center.Y, LandSeconds, Curve.EaseIn)),
        // The chest may still be small if a leap was cut short.
        new(ClipProperty.Scale, Curve.Between(1, 1, LandSeconds, Curve.EaseOut)));

    private static readonly Clip ShadowGrowth = new(
        new(ClipProperty.Scale, Curve.Between(.3f, 1, LandSeconds, Curve.EaseIn)), new(ClipProperty.Opacity, Curve.Between(0, 1, LandSeconds, Curve.EaseIn)));

    private static readonly Clip Shake = new(
        new(ClipProperty.Rotation, new(
            new(0, 0), new(.06f, 5), new(.14f, -5), new(.22f, 4), new(.3f, 0), new(.42f, 0), new(.48f, -8), new(.56f, 8), new(.64f, -7), new(.72f, 6),
            new(.8f, 0))),
        // Starts squashed, because the chest has just landed.
        new(ClipProperty.ScaleX, new(new(0, 1.12f), new(.1f, .97f), new(.2f, 1), new(ShakeSeconds, 1))),
        new(ClipProperty.ScaleY, new(new(0, .86f), new(.12f, 1.05f), new(.3f, 1), new(.42f, .94f), new(.6f, 1.08f), new(.8f, .9f))));

    /// <summary>The light that shines through the gaps of the shaking chest.</summary>
    private static readonly Clip Gleam = new(new ClipTrack(ClipProperty.Opacity, new(new(0, 0), new(.2f, .5f), new(ShakeSeconds, 1))));

    private static readonly Clip Burst = new(
        new(ClipProperty.ScaleY, new(CurveKey.At(0, .8f, slope: 4), new(.12f, 1.1f), new(.26f, .97f), new(.4f, 1))),
        new(ClipProperty.ScaleX, new(new(0, 1.06f), new(.12f, .96f), new(.26f, 1.02f), new(.4f, 1))));

    /// <summary>A bright flash that hides the switch from the closed chest to the open one.</summary>
    private static readonly Clip Flash = new(new ClipTrack(ClipProperty.Opacity, new(new(0, 1), new(.03f, 1), new(.13f, 0))));

    private static readonly Clip LightFadeIn = new(new ClipTrack(ClipProperty.Opacity, Curve.Between(0, 1, .25f)));

    private static readonly Clip Leave = new(new ClipTrack(ClipProperty.Y, Curve.Between(Center.Y, Center.Y - 1000, LeaveSeconds, Curve.EaseIn)));

    /// <summary>The chest's shadow on the ground.</summary>
    private static readonly Sprite ShadowSprite = new(static (canvas, area) =>
    {
        canvas.Save();
        canvas.Translate(area.MidX, area.MidY);
        canvas.Scale(1, area.Height / area.Width);
        using (var shadow = Painters.Round(default, area.Width / 2, Palette.Night.WithAlpha(230), Palette.Night.WithAlpha(150), Palette.Night.WithAlpha(0)))
        using (var paint = new SKPaint { IsAntialias = true, Shader = shadow })
            canvas.DrawCircle(0, 0, area.Width / 2, paint);
        canvas.Restore();
    });

    private static readonly Sprite FlashSprite = LightArt.Glow(
        SKColors.White, new(0xFF, 0xF6, 0xD4), new(0xFF, 0xEC, 0xB0, 225), new(0xFF, 0xD8, 0x78, 90), new(0xFF, 0xD0, 0x60, 0));

    private static readonly ParticleStyle Dust = new(EffectArt.Puff)
    {
        Life = new(.3f, .6f), Size = new(90, 210), Speed = new(200, 1000), Drag = 4, Colors = [Color.Hex(0xC9B4E8, .4f)],
        SizeOverLife = new(new(0, .5f), new(1, 1)), AlphaOverLife = new(new(0, 1), new(1, 0)),
    };

    private static readonly ParticleStyle Stones = new(StoneArt.Glass)
    {
        Life = new(.9f, 1.5f), Size = new(38, 74), Speed = new(900, 1900), Direction = new(62, 118), Gravity = new(0, -2600),
        AlphaOverLife = new(new(0, 1), new(.85f, 1), new(1, 0)),
    };

    private static readonly ParticleStyle Motes = new(EffectArt.Spark)
    {
        Life = new(1.2f, 2.6f), Size = new(12, 34), Speed = new(80, 300), Direction = new(70, 110),
        Colors = [Color.Hex(0xFFE9A8), Color.White, Color.Hex(0xFFB8D0)], AlphaOverLife = new(new(0, 0), new(.3f, .9f), new(1, 0)),
    };

    private readonly Picture _closedPicture = new(), _inside = new(), _front = new(), _lightPicture = new();
    private readonly ClipPlayer _chestMotion = new(Burst), _frontMotion = new(Burst), _closedMotion = new(Shake), _gleam = new(Gleam);
    private readonly ClipPlayer _shadow = new(ShadowGrowth), _flash = new(Flash), _lightFade = new(LightFadeIn);
    private readonly ParticleSystem _stones = new(Stones, 40) { Burst = 20 }, _motes = new(Motes, 40) { Rate = 12 };
    private readonly ParticleSystem _dustLeft = new(Dust with { Direction = new(160, 184) }, 12) { Burst = 9 },
        _dustRight = new(Dust with { Direction = new(-4, 20) }, 12) { Burst = 9 };
    private readonly Stagenode _closed, _chest, _open = new("Open"), _evening = GameOverMenu.BuildEvening(), _light = new("Light") { Active = false };
    private readonly Noise _landSound = new(ResultSounds.ChestLand), _rattleSound = new(ResultSounds.ChestShake), _burstSound = new(ResultSounds.ChestOpen);

    public ChestStage()
    {
        _closed = new("Closed", Rect.Around(0, -12, ClosedSide, ClosedSide)) { _closedPicture, _closedMotion };
        // Rotate around a point near the bottom instead of the centre, so that the chest stays on the ground while it shakes.
        const float pivotHeight = .1f;
        _closed.Pivot = new(.5f, pivotHeight);
        _closed.Position -= new Vector2(0, (.5f - pivotHeight) * ClosedSide);
        _chest = new("Chest", Rect.Around(Center, new(Side))) { _chestMotion, _open, _closed };
        _open.Add(_inside);
        _open.Fill();
    }

    /// <summary>The parent node for the prizes. It's in front of the light, but behind the chest's front.</summary>
    public Stagenode Cards { get; } = new Stagenode("Cards").Fill();

    public Stagenode Build()
    {
        var front = new Stagenode("Front", Rect.Around(Center, new(Side))) { _front, _frontMotion };
        _light.Add(new FillsWindow());
        _light.Add(_lightPicture);
        _light.Add(_lightFade);
        return new Stagenode("Chest stage")
        {
            this, _evening, _light,
            new Stagenode("Motes", Rect.Around(Mouth + new Vector2(0, 200), new(900, 300))) { _motes },
            new Stagenode("Shadow", Rect.Around(Ground, new(820, 132))) { new Picture(ShadowSprite) { Color = Hidden }, _shadow },
            new Stagenode("Gleam", Rect.Around(Center, new(980))) { new Picture(GleamSprite) { Color = Hidden }, _gleam },
            _chest,
            new Stagenode("Stones", Rect.Around(Mouth, new(380, 30))) { _stones },
            new Stagenode("Dust", Rect.Around(Ground - new Vector2(270, 0), new(40, 24))) { _dustLeft },
            new Stagenode("Dust", Rect.Around(Ground + new Vector2(270, 0), new(40, 24))) { _dustRight },
            Cards, front,
            new Stagenode("Flash", Rect.Around(Center, new(1500))) { new Picture(FlashSprite) { Color = Hidden }, _flash },
        }.Fill();
    }

    /// <summary>Returns the art of an open chest in its final sizes, so that it can be painted while the closed chest is shaking.</summary>
    public static IEnumerable<Stagenode> BuildArt(ChestGraphics graphics, ChestBackground background) =>
    [
        new("Light") { new FillsWindow(), new Picture(ChestLightArt.Evening(background)) },
        new("Inside", Rect.Around(default, new(Side))) { new Picture(ChestLightArt.Inside(graphics.Look)) },
        new("Front", Rect.Around(default, new(Side))) { new Picture(graphics.Bottom) },
    ];

    /// <summary>Puts the closed chest above the screen, so that it's already painted when it appears.</summary>
    public void Prepare(ChestGraphics graphics)
    {
        ShowClosed(graphics);
        _chest.AnchoredPosition = AboveScreen;
        _chest.Scale = Vector2.One;
    }

    /// <summary>Makes a closed chest appear.</summary>
    /// <param name="from">Where the player has opened the chest, or null to let it fall from above.</param>
    public void Appear(ChestGraphics graphics, ChestBackground background, Vector2? from)
    {
        ShowClosed(graphics);
        _inside.Sprite = ChestLightArt.Inside(graphics.Look);
        _front.Sprite = graphics.Bottom;
        _lightPicture.Sprite = ChestLightArt.Evening(background);
        _landSound.Pitch = graphics.Pitch;
        _rattleSound.Pitch = graphics.Pitch;
        _gleam.Pose(Gleam);
        _closed.Rotation = 0;
        _closed.Scale = Vector2.One;
        _shadow.Play();
        _chestMotion.Play(from is { } source ? LeapFrom(source) : Fall);
    }

    private void ShowClosed(ChestGraphics graphics)
    {
        _closedPicture.Sprite = graphics.LargeClosed;
        _closed.Active = true;
        _open.Active = false;
        _light.Active = false;
        _front.Node.Active = false;
    }

    /// <summary>Moves the chest in an arc, while it grows from the size of an icon.</summary>
    private static Clip LeapFrom(Vector2 start) => new(
        new(ClipProperty.X, Curve.Between(start.X, Center.X, LandSeconds, Curve.EaseOut)),
        new(ClipProperty.Y, new(
            new(0, start.Y, OutSlope: 1800),
            new(LandSeconds * .55f, Center.Y + 260),
            new(LandSeconds, Center.Y, InSlope: -1400))),
        new(ClipProperty.Scale, Curve.Between(.25f, 1, LandSeconds, Curve.EaseOut)));

    public void Rattle()
    {
        _landSound.Play();
        _closedMotion.Play(Shake);
        _dustLeft.Play();
        _dustRight.Play();
        _gleam.Play();
        StartRoutine(Knock());

        // The chest shakes twice, the second time more wildly and with a higher sound.
        IEnumerator Knock()
        {
            yield return Wait.Seconds(.06f);
            _rattleSound.Play();
            yield return Wait.Seconds(.4f);
            if (!_closed.Active) yield break;
            _rattleSound.Pitch *= Notes.Climb(1);
            _rattleSound.Play();
        }
    }

    public void BurstOpen()
    {
        _closed.Active = false;
        _open.Active = true;
        _light.Active = true;
        _front.Node.Active = true;
        _chest.AnchoredPosition = Center;
        _chest.Scale = Vector2.One;
        _flash.Play();
        _shadow.Pose();
        _chestMotion.Play(Burst);
        _frontMotion.Play();
        _gleam.Pose(Gleam);
        // Once the light is full, it hides the evening background, which needn't be drawn any more.
        _lightFade.Play(ended: isLit => _evening.Active = !isLit);
        _stones.Play();
        _motes.Play();
        _burstSound.Play();
    }

    /// <summary>Stops the particles that rise out of the chest.</summary>
    public void StopParticles() => _motes.Stop();

    /// <summary>Makes some stones leap out of the chest together with a prize.</summary>
    public void Splash() => _stones.Emit(5);

    /// <summary>Moves the open chest away to make room for the next one.</summary>
    public void Disappear()
    {
        _evening.Active = true;
        _front.Node.Active = false;
        _light.Active = false;
        _motes.Stop();
        _chestMotion.Play(Leave);
    }
}
