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
    private const float Side = 640, ClosedSide = 700;

    /// <summary>The centre of the chest, and of its opening.</summary>
    public static readonly Vector2 Center = Grid.Box(220, 1112, Side, Side).Center;
    public static readonly Vector2 Mouth = Grid.Box(220, 1290, Side, 100).Center;

    /// <summary>The colour of pictures that only become visible when their animation plays.</summary>
    private static readonly Color Hidden = new(1, 1, 1, 0);

    private static readonly Vector2 Ground = Center - new Vector2(0, 300);

    private static readonly Sprite GleamSprite = LightArt.Glow(new(0xFF, 0xC0, 0x58, 170), new(0xFF, 0x90, 0x40, 60), new(0xFF, 0x70, 0x30, 0));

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

    // The whole chest. It contains a closed and an open one, of which one is visible.
    private readonly Stagenode _chest;
    private readonly ClipPlayer _chestMotion = new(ChestMotions.Burst);

    // The closed chest.
    private readonly Stagenode _closed;
    private readonly Picture _closedPicture = new();
    private readonly ClipPlayer _closedMotion = new(ChestMotions.Shake);

    // The open chest. Its front is separate, because the prizes rise behind it.
    private readonly Stagenode _open;
    private readonly Picture _inside = new();
    private readonly Picture _front = new();
    private readonly ClipPlayer _frontMotion = new(ChestMotions.Burst);

    // The background, and the light that replaces it when the chest opens.
    private readonly Stagenode _evening = GameOverMenu.BuildEvening();
    private readonly Stagenode _light = new("Light") { Active = false };
    private readonly Picture _lightPicture = new();
    private readonly ClipPlayer _lightFade = new(ChestMotions.LightFadeIn);

    // Effects around the chest.
    private readonly ClipPlayer _shadow = new(ChestMotions.ShadowGrowth);
    private readonly ClipPlayer _gleam = new(ChestMotions.Gleam);
    private readonly ClipPlayer _flash = new(ChestMotions.Flash);
    private readonly ParticleSystem _stones = new(Stones, 40) { Burst = 20 };
    private readonly ParticleSystem _motes = new(Motes, 40) { Rate = 12 };
    private readonly ParticleSystem _dustLeft = new(Dust with { Direction = new(160, 184) }, 12) { Burst = 9 };
    private readonly ParticleSystem _dustRight = new(Dust with { Direction = new(-4, 20) }, 12) { Burst = 9 };

    private readonly Noise _landSound = new(ResultSounds.ChestLand);
    private readonly Noise _rattleSound = new(ResultSounds.ChestShake);
    private readonly Noise _burstSound = new(ResultSounds.ChestOpen);

    public ChestStage()
    {
        _closed = new("Closed", Rect.Around(0, -12, ClosedSide, ClosedSide)) { _closedPicture, _closedMotion };
        // Rotate around a point near the bottom instead of the centre, so that the chest stays on the ground while it shakes.
        const float pivotHeight = .1f;
        _closed.Pivot = new(.5f, pivotHeight);
        _closed.Position -= new Vector2(0, (.5f - pivotHeight) * ClosedSide);
        _open = new Stagenode("Open") { _inside }.Fill();
        _chest = new("Chest", Rect.Around(Center, new(Side))) { _chestMotion, _open, _closed };
        _light.Add(new FillsWindow());
        _light.Add(_lightPicture);
        _light.Add(_lightFade);
    }

    /// <summary>The parent node for the prizes. It's in front of the light, but behind the chest's front.</summary>
    public Stagenode Cards { get; } = new Stagenode("Cards").Fill();

    /// <summary>Puts the parts of the scene together, from back to front.</summary>
    public Stagenode Build() => new Stagenode("Chest stage")
    {
        this, _evening, _light,
        new Stagenode("Motes", Rect.Around(Mouth + new Vector2(0, 200), new(900, 300))) { _motes },
        new Stagenode("Shadow", Rect.Around(Ground, new(820, 132))) { new Picture(ShadowSprite) { Color = Hidden }, _shadow },
        new Stagenode("Gleam", Rect.Around(Center, new(980))) { new Picture(GleamSprite) { Color = Hidden }, _gleam },
        _chest,
        new Stagenode("Stones", Rect.Around(Mouth, new(380, 30))) { _stones },
        new Stagenode("Dust", Rect.Around(Ground - new Vector2(270, 0), new(40, 24))) { _dustLeft },
        new Stagenode("Dust", Rect.Around(Ground + new Vector2(270, 0), new(40, 24))) { _dustRight },
        Cards,
        new Stagenode("Front", Rect.Around(Center, new(Side))) { _front, _frontMotion },
        new Stagenode("Flash", Rect.Around(Center, new(1500))) { new Picture(FlashSprite) { Color = Hidden }, _flash },
    }.Fill();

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
        _chest.AnchoredPosition = ChestMotions.AboveScreen;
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
        _gleam.Pose(ChestMotions.Gleam);
        _closed.Rotation = 0;
        _closed.Scale = Vector2.One;
        _shadow.Play();
        _chestMotion.Play(from is { } source ? ChestMotions.LeapFrom(source) : ChestMotions.Fall);
    }

    private void ShowClosed(ChestGraphics graphics)
    {
        _closedPicture.Sprite = graphics.LargeClosed;
        _closed.Active = true;
        _open.Active = false;
        _light.Active = false;
        _front.Node.Active = false;
    }

    public void Rattle()
    {
        _landSound.Play();
        _closedMotion.Play(ChestMotions.Shake);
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
        _front.Node.AnchoredPosition = Center;
        _flash.Play();
        _shadow.Pose();
        _chestMotion.Play(ChestMotions.Burst);
        _frontMotion.Play();
        _gleam.Pose(ChestMotions.Gleam);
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
        _light.Active = false;
        _motes.Stop();
        _chestMotion.Play(ChestMotions.Leave);
        _frontMotion.Play(ChestMotions.Leave);
    }
}
