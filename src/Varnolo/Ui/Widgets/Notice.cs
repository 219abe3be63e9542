using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>A short message. It drops in above everything, stays long enough to be read and disappears by itself.</summary>
public sealed class Notice(CombinedText text, Sprite? sign = null, Card? thing = null) : Widget
{
    private const float Height = 120, ThingHeight = 200, ThingWidth = 700, ThingScale = 152 / 296f, Margin = 28, ShortestStay = 1.6f, SecondsALetter = .035f;

    private static readonly Clip Coming = new(
        new(ClipProperty.Y, Curve.Between(160, 0, .3f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .15f)));

    private readonly Noise _noise = new(UiSounds.Notice);

    /// <summary>A notice that shows a thing is narrower, to fit between whatever is in the upper corners.</summary>
    public override Vector2 PreferredSize => thing == null ? new(PopupFrame.Width, Height) : new(ThingWidth, ThingHeight);

    /// <summary>How long the notice is visible.</summary>
    private float Seconds => Math.Max(thing == null ? ShortestStay : 2 * ShortestStay, text.ToString().Length * SecondsALetter);

    /// <summary>Shows a notice at the top of a screen, replacing an earlier one. Returns how many seconds it is visible.</summary>
    /// <param name="thing">The item that the notice is about, as a card.</param>
    public static float Show(Stagenode screen, CombinedText text, Sprite? sign = null, Card? thing = null)
    {
        foreach (var last in screen.Children.Where(static child => child.Get<Notice>() != null)) last.Destroy();
        var notice = new Notice(text, sign, thing);
        var size = notice.PreferredSize;
        var node = notice.In(Rect.Around(0, -Grid.Top - size.Y / 2, size.X, size.Y));
        node.Anchor = new(.5f, 1);
        node.Order = int.MaxValue;
        screen.Add(node);
        return notice.Seconds;
    }

    protected override void Build()
    {
        // Signs are white, but the background is light.
        var ink = Color.Hex(0x3A2478);
        var words = new IconLabel { IconSize = 1.5f };
        words.Label.Phrase = text;
        words.Label.Style = Typography.Plain with { Color = ink };
        words.Icon.Sprite = sign;
        words.Icon.Color = ink;
        var motion = new ClipPlayer(Coming);
        var room = Node.Size.X - 2 * Margin - (thing == null ? 0 : thing.PreferredSize.X * ThingScale + Margin);
        Node.Add(new Stagenode("Slip")
        {
            new Curtain { Raised = () => motion.Play() },
            new Group { CatchesInput = false },
            new Picture(SlabArt.Slab(ColorScheme.Cream, 48, 8)),
            motion,
            BuildThing(),
            new RtlLayout(),
            new Stagenode("Words", Rect.Around((Node.Size.X - room) / 2 - Margin, 0, room, Node.Size.Y - 2 * Margin))
            {
                thing == null ? words : new Label(text, words.Label.Style) { Fit = TextFit.WrapAndShrink },
            },
        }.Fill());
        if (!NoiseManager.HasRefused) _noise.Play();
        StartRoutine(Stay(motion));
    }

    private IEnumerable<Stagenode> BuildThing()
    {
        if (thing == null) yield break;
        var card = thing.In(Rect.Around(default, thing.PreferredSize));
        card.Scale = new(ThingScale);
        card.Position = new((thing.PreferredSize.X * ThingScale - Node.Size.X) / 2 + Margin, 0);
        yield return card;
    }

    private IEnumerator Stay(ClipPlayer motion)
    {
        yield return Wait.RealSeconds(Seconds);
        motion.Play(speed: -1, ended: _ => Node.Destroy());
    }
}
