using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Shows new players what to tap, on any screen. A hand taps the target, what follows from the tap lights up, the rest is
/// slightly darker, and a bubble may contain a few words. It covers the screen but takes no input, so nothing is blocked.
/// </summary>
public sealed class GuidingHand : Graphic
{
    private const float ComeSeconds = .24f, PressAt = .42f, PressSeconds = .34f, LightStep = .13f, LightSeconds = .5f, Rest = .5f;

    /// <summary>After a while the hand taps only now and then, so that the game can sleep in between. In seconds.</summary>
    private const float BusySeconds = 10, LongRest = 6;

    private const float ShakeSeconds = .4f, Corner = 72, Gap = 8;

    private static readonly Vector2 HandSize = new(190, 228);
    private static readonly SKColor Dark = Palette.Night.WithAlpha(96);
    private static readonly Color Ink = Color.Hex(0x3A2478);

    private readonly Label _words = new(Typography.Plain with { Color = Ink, Size = 50 }) { Fit = TextFit.WrapAndShrink };
    private readonly Stagenode _bubble;
    private readonly ClipPlayer _bubbleMotion = new(Motions.Pop);
    private readonly Painting _shade;
    private readonly Noise _right = new(UiSounds.Count);

    private Stagenode? _target, _speaker;
    private Stagenode[] _trail = [];
    private Rect[] _places = [];
    private float _shown, _time, _shaken = ShakeSeconds;
    private int _answers;

    public GuidingHand()
    {
        _shade = PaintShade;
        _bubble = new("Bubble") { _bubbleMotion, new Picture(SlabArt.Slab(ColorScheme.Cream, 48, 8)), new Stagenode("Words") { _words }.Fill(28) };
        _bubble.Active = false;
    }

    /// <summary>What the hand points at, or null.</summary>
    public Stagenode? Target => _target;

    /// <summary>Whether to darken everything except the target and what follows from tapping it.</summary>
    public bool Dims { get; init; } = true;

    private float Period => PressAt + PressSeconds + _trail.Length * LightStep + LightSeconds + (_shown > BusySeconds ? LongRest : Rest);

    /// <summary>Returns a node that covers the screen.</summary>
    public static implicit operator Stagenode(GuidingHand hand) =>
        hand.IsOnNode ? hand.Node : new Stagenode("Guiding hand") { new Group { CatchesInput = false }, hand }.Fill();

    /// <param name="trail">What follows from the tap, in order.</param>
    public void PointAt(Stagenode target, params IEnumerable<Stagenode> trail)
    {
        _target = target;
        _trail = [.. trail];
        _shown = 0;
        _time = 0;
        _shaken = ShakeSeconds;
        FindPlaces();
    }

    /// <summary>Shows a text in a bubble over a node, or hides the bubble.</summary>
    public void Say(CombinedText? words, Stagenode? over = null)
    {
        _words.Phrase = words;
        _speaker = over;
        _bubble.Active = words != null && over != null;
        if (!_bubble.Active) return;
        PlaceBubble();
        _bubbleMotion.Play();
    }

    /// <summary>Called when the player has tapped the target. Hides the hand at once and plays a note that is higher each time.</summary>
    public void Answer()
    {
        _right.Pitch = Notes.Climb(_answers++);
        _right.Play();
        Leave();
    }

    /// <summary>Called when the player has tapped something else.</summary>
    public void Shake()
    {
        if (_target == null) return;
        _shaken = 0;
        _shown = 0;
    }

    public void Leave()
    {
        _target = null;
        Say(null);
    }

    /// <summary>Hides the hand and starts again with the lowest note.</summary>
    public void Forget()
    {
        Leave();
        _answers = 0;
    }

    protected override void Awake()
    {
        Node.Add(_bubble);
        Node.Add(Curtain.PaintAhead(new Stagenode("Hand", Rect.Around(default, HandSize)) { new Picture(HandArt.Pointing) }));
    }

    protected override void LateUpdate()
    {
        if (_bubble.Active) PlaceBubble();
        if (_target == null) return;
        if (_target.IsDestroyed)
        {
            Leave();
            return;
        }
        FindPlaces();
        var seconds = Stage.Clock.UnscaledDelta;
        _shown += seconds;
        _shaken = Math.Min(ShakeSeconds, _shaken + seconds);
        _time += seconds;
        if (_time >= ComeSeconds + Period) _time = ComeSeconds;
    }

    protected override void Draw(DrawList list)
    {
        if (_target == null) return;
        var come = Math.Clamp(_shown / ComeSeconds, 0, 1);
        if (Dims) list.Paint(_shade, HashCode.Combine(GetHashOfPlaces(), Node.Rect), Color.White with { A = _time >= ComeSeconds ? 1 : come });

        var time = _time - ComeSeconds;
        DrawLight(list, _places[0], Palette.Sun, .9f);
        for (var i = 1; i < _places.Length; i++)
        {
            var share = (time - PressAt - i * LightStep) / LightSeconds;
            if (share is > 0 and < 1) DrawLight(list, _places[i], Palette.Cream, MathF.Sin(share * MathF.PI));
        }

        var press = Math.Clamp((time - PressAt + PressSeconds / 2) / PressSeconds, 0, 1);
        var depth = MathF.Sin(press * MathF.PI);
        var away = _time >= ComeSeconds ? 0 : 1 - Curve.Settle.Evaluate(_time / ComeSeconds);
        var shake = _shaken >= ShakeSeconds ? 0 : MathF.Sin(_shaken / ShakeSeconds * MathF.Tau * 2.5f) * 22 * (1 - _shaken / ShakeSeconds);
        // If there is no room below the target, the hand comes from above.
        var side = _places[0].Center.Y - HandSize.Y < Node.Rect.YMin ? -1 : 1;
        var tip = _places[0].Center + new Vector2(shake + 18 * (1 - depth) + 70 * away, (-22 * (1 - depth) - 90 * away) * side);
        var scale = 1 - .1f * depth;
        var reach = new Vector2((.5f - HandArt.Fingertip.X) * HandSize.X, (HandArt.Fingertip.Y - .5f) * HandSize.Y * side) * scale;
        if (press is > .5f and < 1) list.Sprite(HaloArt.Ripple, new(200), _places[0].Center, 0, new(press), Color.White with { A = 1 - press });
        list.Sprite(HandArt.Pointing, HandSize, tip + reach, 0, new(scale, scale * side), Color.White with { A = _time >= ComeSeconds ? 1 : come });
    }

    private void DrawLight(DrawList list, Rect place, Color color, float strength)
    {
        // Keep the light inside the window if the target is at its lower edge.
        var lift = Math.Clamp(Node.Rect.YMin + 2 * Gap - place.YMin, 0, 2 * Gap);
        list.Sprite(HaloArt.Edge, place with { Y = place.Y + lift, Height = place.Height - lift }, color with { A = strength });
    }

    private int GetHashOfPlaces()
    {
        var hash = new HashCode();
        foreach (var place in _places) hash.Add(place);
        return hash.ToHashCode();
    }

    // The targets may move, with the window or on their own.
    private void FindPlaces()
    {
        if (_places.Length != _trail.Length + 1) _places = new Rect[_trail.Length + 1];
        _places[0] = FindPlace(_target!);
        for (var i = 0; i < _trail.Length; i++) _places[i + 1] = FindPlace(_trail[i]);
    }

    private Rect FindPlace(Stagenode node)
    {
        var area = node.Rect;
        var low = Node.ToLocal(node.ToWorld(new(area.XMin, area.YMin)));
        var high = Node.ToLocal(node.ToWorld(new(area.XMax, area.YMax)));
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private void PlaceBubble()
    {
        if (_speaker is not { IsDestroyed: false }) return;
        var place = FindPlace(_speaker);
        _bubble.AnchoredPosition = place.Center;
        _bubble.SizeDelta = new(Math.Max(place.Width * 1.15f, 440), Math.Max(place.Height, 132));
    }

    private void PaintShade(SKCanvas canvas, Color color)
    {
        canvas.Save();
        foreach (var place in _places)
        {
            var hole = SKRect.Create(place.XMin - Gap, -place.YMax - Gap, place.Width + 2 * Gap, place.Height + 2 * Gap);
            using var shape = Painters.Rounded(hole, Math.Min(hole.Height / 2, Corner + Gap));
            canvas.ClipPath(shape, SKClipOperation.Difference, antialias: true);
        }
        canvas.DrawColor(Dark.WithAlpha((byte)(Dark.Alpha * color.A)), SKBlendMode.SrcOver);
        canvas.Restore();
    }
}
