using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Shows new players what to tap, on any screen. A hand taps the target, and then the nodes that the tap affects light up. Everything else
/// is slightly darker, and a bubble may show a short text. The widget covers the screen but takes no input, so nothing is blocked.
/// </summary>
public sealed class GuidingHand : Graphic
{
    private const float AppearSeconds = .24f, PressDelay = .42f, PressSeconds = .34f, LightInterval = .13f, LightSeconds = .5f, RestSeconds = .5f;

    /// <summary>After <see cref="BusySeconds"/>, the hand pauses for longer between taps, so that the game can idle.</summary>
    private const float BusySeconds = 10, LongRestSeconds = 6;

    private const float ShakeSeconds = .4f, CornerRadius = 72, Gap = 8, Padding = 28, RippleSize = 200;

    /// <summary>The scale of the hand if it points at something that is larger than usual.</summary>
    private const float LargeScale = 1.3f;

    private static readonly Vector2 HandSize = new(190, 228);
    private static readonly Vector2 CentreToFingertip = new Vector2(HandArt.Fingertip.X - .5f, .5f - HandArt.Fingertip.Y) * HandSize;

    /// <summary>The position of the fingertip relative to the target while the hand isn't pressing.</summary>
    private static readonly Vector2 RaisedOffset = new(18, -22);

    /// <summary>How much further away the hand is when it starts to appear.</summary>
    private static readonly Vector2 FirstOffset = new(70, -90);
    private static readonly SKColor ShadeColor = Palette.Night.WithAlpha(96);
    private static readonly Color Ink = Color.Hex(0x3A2478);

    private readonly Label _text = new(Typography.Plain with { Color = Ink, Size = 50 }) { Fit = TextFit.WrapAndShrink };
    private readonly Stagenode _bubble, _bubblePlace;
    private readonly ClipPlayer _bubbleMotion = new(Motions.Pop);
    private readonly Painting _shade;
    private readonly Noise _correctSound = new(UiSounds.Count);

    private Stagenode? _target, _bubbleTarget;
    private Stagenode[] _affected = [];

    /// <summary>The places and scales of the target and the affected nodes.</summary>
    private (Rect Place, float Scale)[] _areas = [];

    /// <summary>The time since the hand appeared: it moves to the target, and then repeats its taps from there.</summary>
    private float _cycleTime;

    /// <summary>The time since the hand appeared or the player last tapped something else. After a while, the hand taps less often.</summary>
    private float _undisturbedTime;

    private float _shakeTime = ShakeSeconds;
    private int _correctTaps;

    public GuidingHand()
    {
        _shade = PaintShade;
        _bubble = new("Bubble")
        {
            _bubbleMotion, new Picture(SlabArt.Slab(ColorScheme.Cream, corner: 48, depth: 8)), new Stagenode("Words") { _text }.Fill(Padding),
        };
        _bubble.Active = false;
        _bubblePlace = new("Text") { _bubble.Fill() };
    }

    /// <summary>The node that the hand points at, or null.</summary>
    public Stagenode? Target => _target;

    /// <summary>Whether to darken everything except the target and the nodes that the tap affects.</summary>
    public bool Dims { get; init; } = true;

    /// <summary>The time from one tap of the hand to the next, in seconds.</summary>
    private float Period
    {
        get
        {
            var rest = _undisturbedTime > BusySeconds ? LongRestSeconds : RestSeconds;
            return PressDelay + PressSeconds + _affected.Length * LightInterval + LightSeconds + rest;
        }
    }

    private float HandScale => _areas[0].Scale > LargeScale ? LargeScale : 1;

    /// <summary>Builds the node of the hand, which covers the screen.</summary>
    public Stagenode Build() => new Stagenode("Guiding hand") { new Group { CatchesInput = false }, this, new Follower(this) }.Fill();

    /// <param name="affected">The nodes that the tap affects, in the order in which they light up.</param>
    public void PointAt(Stagenode target, params IEnumerable<Stagenode> affected)
    {
        _target = target;
        _affected = [.. affected];
        _undisturbedTime = 0;
        _cycleTime = 0;
        _shakeTime = ShakeSeconds;
    }

    /// <summary>Shows a text in a bubble over a node, or hides the bubble.</summary>
    public void Say(CombinedText? text, Stagenode? over = null)
    {
        _text.Phrase = text;
        _bubbleTarget = over;
        _bubble.Active = text != null && over != null;
        if (_bubble.Active) _bubbleMotion.Play();
    }

    /// <summary>Hides the hand after a tap on the target, and plays a note that is higher each time.</summary>
    public void ConfirmTap()
    {
        _correctSound.Pitch = Notes.Climb(_correctTaps);
        _correctSound.Play();
        _correctTaps++;
        Hide();
    }

    /// <summary>Shakes the hand after a tap on anything but the target.</summary>
    public void Shake()
    {
        if (_target == null) return;
        _shakeTime = 0;
        _undisturbedTime = 0;
    }

    public void Hide()
    {
        _target = null;
        Say(null);
    }

    /// <summary>Hides the hand and starts again with the lowest note.</summary>
    public void Reset()
    {
        Hide();
        _correctTaps = 0;
    }

    protected override void Awake()
    {
        Node.Add(_bubblePlace);
        Node.Add(Curtain.PaintAhead(new Stagenode("Hand", Rect.Around(default, HandSize)) { new Picture(HandArt.Pointing) }));
    }

    protected override void LateUpdate()
    {
        if (_target == null) return;
        if (_target.IsDestroyed)
        {
            Hide();
            return;
        }
        var seconds = Stage.Clock.UnscaledDelta;
        _undisturbedTime += seconds;
        _shakeTime = Math.Min(ShakeSeconds, _shakeTime + seconds);
        _cycleTime += seconds;
        if (_cycleTime >= AppearSeconds + Period) _cycleTime = AppearSeconds;
    }

    protected override void Draw(DrawList list)
    {
        if (_target == null) return;
        var opacity = Math.Min(1, _cycleTime / AppearSeconds);
        if (Dims) list.Paint(_shade, HashCode.Combine(GetHashOfAreas(), Node.Rect), Color.White with { A = opacity });

        // Negative until the hand has appeared.
        var tapTime = _cycleTime - AppearSeconds;
        DrawLights(list, tapTime);
        DrawHand(list, tapTime, opacity);
    }

    /// <summary>Lights up the target, and after the tap each affected node in turn.</summary>
    private void DrawLights(DrawList list, float tapTime)
    {
        DrawLight(list, _areas[0], Palette.Sun, .9f);
        for (var i = 1; i < _areas.Length; i++)
        {
            var progress = (tapTime - PressDelay - i * LightInterval) / LightSeconds;
            if (progress is > 0 and < 1) DrawLight(list, _areas[i], Palette.Cream, MathF.Sin(progress * MathF.PI));
        }
    }

    private void DrawHand(DrawList list, float tapTime, float opacity)
    {
        var place = _areas[0].Place;
        // If there is no room below the target, the hand comes from above, upside down. It then points higher, so that it doesn't cover the icon.
        var isUpsideDown = place.Center.Y - HandSize.Y * HandScale < Node.Rect.YMin;
        var target = isUpsideDown ? place.Center + new Vector2(0, .3f * place.Height) : place.Center;
        // The hand goes down and up again. It touches the target after PressDelay, which is in the middle of the movement.
        var pressStart = PressDelay - PressSeconds / 2;
        var pressProgress = Math.Clamp((tapTime - pressStart) / PressSeconds, 0, 1);
        var hasTouched = pressProgress > .5f;
        if (hasTouched && pressProgress < 1)
            list.Sprite(HaloArt.Ripple, new(RippleSize * HandScale), target, 0, new(pressProgress), Color.White with { A = 1 - pressProgress });

        // How far the hand is pressed down, from 0 to 1.
        var depth = MathF.Sin(pressProgress * MathF.PI);
        var direction = new Vector2(1, isUpsideDown ? -1 : 1);
        var scale = (1 - .1f * depth) * direction;
        var centre = target + HandScale * (GetFingertipOffset(depth) * direction - CentreToFingertip * scale);
        list.Sprite(HandArt.Pointing, HandScale * HandSize, centre, 0, scale, Color.White with { A = opacity });
    }

    /// <summary>Returns the position of the fingertip relative to the target, for a hand that comes from below.</summary>
    private Vector2 GetFingertipOffset(float depth)
    {
        // How far away the hand still is while it appears, from 1 to 0.
        var distance = _cycleTime >= AppearSeconds ? 0 : 1 - Curve.Settle.Evaluate(_cycleTime / AppearSeconds);
        return new Vector2(GetShake(), 0) + (1 - depth) * RaisedOffset + distance * FirstOffset;
    }

    /// <summary>Returns how far a wrong tap moves the hand to the side. It swings two and a half times, less and less.</summary>
    private float GetShake()
    {
        if (_shakeTime >= ShakeSeconds) return 0;
        var progress = _shakeTime / ShakeSeconds;
        return MathF.Sin(progress * MathF.Tau * 2.5f) * 22 * (1 - progress);
    }

    private void DrawLight(DrawList list, (Rect Place, float Scale) area, Color color, float strength)
    {
        var (place, scale) = area;
        // Keep the light inside the window if the target is at its lower edge.
        var lift = Math.Clamp(Node.Rect.YMin + 2 * Gap - place.YMin, 0, 2 * Gap);
        place = place with { Y = place.Y + lift, Height = place.Height - lift };
        list.Sprite(HaloArt.Edge, place.Size / scale, place.Center, 0, new(scale), color with { A = strength });
    }

    private int GetHashOfAreas()
    {
        var hash = new HashCode();
        foreach (var area in _areas) hash.Add(area);
        return hash.ToHashCode();
    }

    private Rect GetArea(Stagenode node)
    {
        var rect = node.Rect;
        var low = Node.ToLocal(node.ToWorld(new(rect.XMin, rect.YMin)));
        var high = Node.ToLocal(node.ToWorld(new(rect.XMax, rect.YMax)));
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private void PaintShade(SKCanvas canvas, Color color)
    {
        canvas.Save();
        foreach (var (area, scale) in _areas)
        {
            var hole = SKRect.Create(area.XMin - Gap, -area.YMax - Gap, area.Width + 2 * Gap, area.Height + 2 * Gap);
            using var shape = Painters.Rounded(hole, Math.Min(hole.Height / 2, CornerRadius * scale + Gap));
            canvas.ClipPath(shape, SKClipOperation.Difference, antialias: true);
        }
        canvas.DrawColor(ShadeColor.WithAlpha((byte)(ShadeColor.Alpha * color.A)), SKBlendMode.SrcOver);
        canvas.Restore();
    }

    /// <summary>Keeps the hand, the lights and the bubble at their nodes, even if these move because the window changes.</summary>
    private sealed class Follower(GuidingHand hand) : Layout
    {
        private const float MinWidth = 440, LineHeight = 132, SecondLineHeight = 72;

        /// <summary>The scale, relative to that of the board, and the maximum width of a text between the pits of a sideways board.</summary>
        private const float LineScale = .68f, MaxLineWidth = 1260;

        private IEnumerable<Stagenode> Targets => hand._target == null ? [] : hand._affected.Prepend(hand._target);

        private Stagenode? BubbleTarget => hand._bubble.Active && hand._bubbleTarget is { IsDestroyed: false } target ? target : null;

        protected override void AddToHash(ref HashCode hash)
        {
            foreach (var node in Targets) hash.Add(hand.GetArea(node));
            if (BubbleTarget is not { } target) return;
            hash.Add(hand.GetArea(target));
            hash.Add(hand._text.Text);
        }

        protected override void Arrange()
        {
            if (hand._target != null) hand._areas = [.. Targets.Select(node => (hand.GetArea(node), node.WorldScale.X))];
            if (BubbleTarget is { } target) PlaceBubble(hand.GetArea(target), target.WorldScale.X);
        }

        private void PlaceBubble(Rect target, float targetScale)
        {
            var place = hand._bubblePlace;
            // A store on a sideways board is too narrow for a text. There is room for a long line between the pits.
            var isTooNarrow = target.Width < target.Height;
            place.ArtScale = isTooNarrow ? LineScale * targetScale : 1;
            place.Scale = new(place.ArtScale);
            if (isTooNarrow) PlaceLine(place, target.Center.Y);
            else
            {
                place.AnchoredPosition = target.Center;
                place.SizeDelta = new(Math.Max(target.Width * 1.15f, MinWidth), Math.Max(target.Height, LineHeight));
            }
        }

        private void PlaceLine(Stagenode place, float middle)
        {
            // Some languages break the line, because that reads better in a store. On a single line, such a text would be tiny.
            var height = hand._text.Text.Contains('\n') ? LineHeight + SecondLineHeight : LineHeight;
            place.AnchoredPosition = new(0, middle);
            var isAtUpperPit = hand._target != null && hand._areas[0].Place.Center.Y > middle;
            // Put the line below the hand.
            if (isAtUpperPit) place.AnchoredPosition = new(0, hand._areas[0].Place.Center.Y - hand.HandScale * HandSize.Y - Gap - place.Scale.Y * height / 2);

            // Make the bubble as wide as its text, unless this needs another line and shrinks.
            place.SizeDelta = new(MaxLineWidth, height);
            var text = hand._text.PreferredSize;
            var fits = text.Y <= height - 2 * Padding;
            if (fits) place.SizeDelta = new(Math.Clamp(text.X + 4 * Padding, MinWidth, MaxLineWidth), height);
        }
    }
}
