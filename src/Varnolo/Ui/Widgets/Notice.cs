using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Says something in passing: it drops in above everything, can be read, and goes by itself. Nothing has to be tapped away.</summary>
public sealed class Notice(CombinedText text, Sprite? sign = null) : Widget
{
    private const float Height = 120, ShortestStay = 1.6f, SecondsALetter = .035f;

    private static readonly Clip Coming = new(
        new(ClipProperty.Y, Curve.Between(160, 0, .3f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .15f)));

    private readonly Noise _noise = new(UiSounds.Notice);

    public override Vector2 PreferredSize => new(PopupFrame.Width, Height);

    /// <summary>Shows a notice at the top of a screen, in place of one that still stands there.</summary>
    public static void Show(Stagenode screen, CombinedText text, Sprite? sign = null)
    {
        foreach (var last in screen.Children.Where(static child => child.Get<Notice>() != null)) last.Destroy();
        var node = new Notice(text, sign).In(Rect.Around(0, -Grid.Top - Height / 2, PopupFrame.Width, Height));
        node.Anchor = new(.5f, 1);
        node.Order = int.MaxValue;
        screen.Add(node);
    }

    protected override void Build()
    {
        var words = new Inscription { SignSize = 1.5f };
        // Signs are white, and the slip is light.
        var ink = Color.Hex(0x3A2478);
        (words.Words.Says, words.Words.Style, words.Sign.Sprite, words.Sign.Color) = (text, Words.Plain with { Color = ink }, sign, ink);
        var motion = new ClipPlayer(Coming);
        Node.Add(new Stagenode("Slip")
        {
            new Group { CatchesInput = false },
            new Picture(SlabArt.Slab(Coat.Cream, 48, 8)),
            motion,
            new Stagenode("Words") { words }.Fill(28),
        }.Fill());
        motion.Play();
        _noise.Play();
        StartRoutine(Stay(motion));
    }

    private System.Collections.IEnumerator Stay(ClipPlayer motion)
    {
        yield return Wait.RealSeconds(Math.Max(ShortestStay, text.ToString().Length * SecondsALetter));
        motion.Play(speed: -1, ended: _ => Node.Destroy());
    }
}
