using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>A short message. It drops in above everything, stays long enough to be read and disappears by itself.</summary>
public sealed class Notice(CombinedText text, Sprite? icon = null, Card? card = null) : Widget
{
    /// <summary>The height of a notice without a card.</summary>
    internal const float Height = 120;

    private const float HeightWithCard = 200, WidthWithCard = 700, CardScale = 152 / 296f, Margin = 28;
    private const float MinSeconds = 1.6f, SecondsPerLetter = .06f;

    private static readonly Clip Appear = new(
        new(ClipProperty.Y, Curve.Between(160, 0, .3f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .15f)));

    private readonly Noise _noise = new(UiSounds.Notice);

    /// <summary>The size of the notice. With a card, it is narrow enough to fit between the buttons in the upper corners.</summary>
    public override Vector2 PreferredSize => card == null ? new(PopupFrame.Width, Height) : new(WidthWithCard, HeightWithCard);

    /// <summary>How long the notice is visible, in seconds.</summary>
    private float Seconds => Math.Max(card == null ? MinSeconds : 2 * MinSeconds, text.ToString().Length * SecondsPerLetter);

    /// <summary>Shows a notice on a screen, replacing an earlier one. Returns how many seconds it is visible.</summary>
    /// <param name="card">The item that the notice is about.</param>
    /// <param name="top">The distance of the notice from the upper edge of the screen.</param>
    public static float Show(Stagenode screen, CombinedText text, Sprite? icon = null, Card? card = null, float top = Grid.Top)
    {
        foreach (var previous in screen.Children.Where(static child => child.Get<Notice>() != null)) previous.Destroy();
        var notice = new Notice(text, icon, card);
        var size = notice.PreferredSize;
        var node = notice.In(Rect.Around(0, -top - size.Y / 2, size.X, size.Y));
        node.Anchor = new(.5f, 1);
        node.Order = int.MaxValue;
        node.Add(new Larger(top));
        screen.Add(node);
        return notice.Seconds;
    }

    protected override void Build()
    {
        var motion = new ClipPlayer(Appear);
        // The card is on the left. The text fills the rest, so its centre is further right by half of the card's space.
        var cardSpace = card == null ? 0 : card.PreferredSize.X * CardScale + Margin;
        var textPlace = Rect.Around(cardSpace / 2, 0, Node.Size.X - 2 * Margin - cardSpace, Node.Size.Y - 2 * Margin);
        Node.Add(new Stagenode("Slip")
        {
            new Curtain { Raised = () => motion.Play() },
            new Group { CatchesInput = false },
            new Picture(SlabArt.Slab(ColorScheme.Cream, corner: 48, depth: 8)),
            motion,
            BuildCard(),
            new RtlLayout(),
            new Stagenode("Words", textPlace) { BuildText() },
        }.Fill());
        if (!NoiseManager.HasRefused) _noise.Play();
        StartRoutine(CloseAfterDelay(motion));
    }

    private Stagelet BuildText()
    {
        // The background is light, so the text and the icon must be dark.
        var style = Typography.Plain with { Color = Color.Hex(0x3A2478) };
        if (card != null) return new Label(text, style) { Fit = TextFit.WrapAndShrink };
        var iconLabel = new IconLabel { IconSize = 1.5f };
        iconLabel.Label.Phrase = text;
        iconLabel.Label.Style = style;
        iconLabel.Icon.Sprite = icon;
        iconLabel.Icon.Color = style.Color;
        return iconLabel;
    }

    private IEnumerable<Stagenode> BuildCard()
    {
        if (card == null) yield break;
        var node = card.In(Rect.Around(default, card.PreferredSize));
        node.Scale = new(CardScale);
        node.Position = new((card.PreferredSize.X * CardScale - Node.Size.X) / 2 + Margin, 0);
        yield return node;
    }

    private IEnumerator CloseAfterDelay(ClipPlayer motion)
    {
        yield return Wait.RealSeconds(Seconds);
        motion.Play(speed: -1, ended: _ => Node.Destroy());
    }

    /// <summary>Makes the notice as large as popups, without moving its upper edge.</summary>
    private sealed class Larger(float top) : WideLayout
    {
        private readonly Vector2 _upperEdge = new(0, -top);

        protected override WidePlace FindPlace(Rect wideWindow) => new(From: _upperEdge, To: _upperEdge, PopupPlace.UsualScale);
    }
}
