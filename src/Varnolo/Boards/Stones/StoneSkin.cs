using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Boards.Stones;

/// <summary>The appearance of a stone: the stone itself, its shadow on the board, a ring on landing and a glow on capture.</summary>
public sealed class StoneSkin : Stagelet
{
    /// <summary>A stone's width in canvas pixels.</summary>
    public const float Width = 52;

    private const float MinShadowOpacity = .3f, MaxShadowOpacity = .6f;
    private const float MaxCaptureGlowOpacity = .6f;

    private static readonly Clip Ripple = new(
        new ClipTrack(ClipProperty.Scale, Curve.Between(.5f, 1.1f, .3f, Curve.EaseOut)),
        new ClipTrack(ClipProperty.Opacity, Curve.Between(.7f, 0, .3f)));

    private static readonly Vector2 ShadowPlace = new(0, -9);

    private readonly Picture _shadow = new(StoneArt.Shadow) { Color = Color.White with { A = MaxShadowOpacity } };
    private readonly Picture _captureGlow = new(HaloArt.Glow) { Color = ((Color)Palette.Sun) with { A = 0 } };
    private readonly Picture _stone;
    private readonly Stagenode _shadowNode = new("Shadow", Rect.Around(ShadowPlace, new(Width)));
    private readonly Stagenode _landingVfx = new("Landing", Rect.Around(0, -8, 2.2f * Width, 1.5f * Width));

    private StoneSkin(string skinId, Sprite stone)
    {
        SkinId = skinId;
        _stone = new(stone);
    }

    public string SkinId { get; }

    /// <summary>Returns a factory whose instances cycle through the set's colours, so that colours are mixed evenly.</summary>
    public static Func<StoneSkin> From(StoneSet set)
    {
        var next = 0;
        return () =>
        {
            var stone = set.Stones[next];
            next = (next + 1) % set.Stones.Length;
            return new StoneSkin(set.Id, stone);
        };
    }

    /// <param name="alpha">1 for a stone on the board, and lower for a stone in the air.</param>
    public void SetShadowAlpha(float alpha) => SetAlpha(_shadow, float.Lerp(MinShadowOpacity, MaxShadowOpacity, Math.Clamp(alpha, 0, 1)));

    public void DisableShadow() => SetAlpha(_shadow, 0);

    /// <summary>Moves the shadow down, so that it stays on the board while the stone rises.</summary>
    public void OffsetShadowPosition(float heightOffset) =>
        _shadowNode.AnchoredPosition = ShadowPlace - new Vector2(0, heightOffset * Canvas.PixelsPerUnit);

    public void RestoreShadowPosition() => _shadowNode.AnchoredPosition = ShadowPlace;

    public void EnableLandingVFX() => _landingVfx.Active = true;

    public void DisableLandingVFX() => _landingVfx.Active = false;

    public void SetCaptureGlowAlpha(float alpha) => SetAlpha(_captureGlow, MaxCaptureGlowOpacity * Math.Clamp(alpha, 0, 1));

    public void DisableCaptureGlow() => SetAlpha(_captureGlow, 0);

    /// <summary>Resets all effects, for a stone lying on the board.</summary>
    public void Rest()
    {
        SetShadowAlpha(1);
        RestoreShadowPosition();
        DisableLandingVFX();
        DisableCaptureGlow();
    }

    protected override void Awake()
    {
        _landingVfx.Active = false;
        _landingVfx.Add(new Picture(HaloArt.Ripple));
        _landingVfx.Add(new ClipPlayer(Ripple) { PlaysOnEnable = true });
        _shadowNode.Add(_shadow);
        Node.Add(_shadowNode);
        Node.Add(_landingVfx);
        Node.Add(new Stagenode("Glow", Rect.Around(0, 0, 1.5f * Width, 1.5f * Width)) { _captureGlow });
        Node.Add(new Stagenode("Stone", Rect.Around(0, 0, Width, Width)) { _stone });
    }

    private static void SetAlpha(Picture picture, float alpha) => picture.Color = picture.Color with { A = alpha };
}
