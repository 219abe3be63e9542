/*
 * Lines up an optional lead, a sign and words as one centred group. Arrange measures the three
 * parts at full size, reduces the texts if they need too much width, and then places the nodes
 * from one end to the other. Look adds the node's size, the reading direction and the content to a
 * hash. The style and colour are set on Words only, as Arrange copies them to Lead.
 */
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>A sign and words beside each other, together in the middle of the node. Long words get smaller.</summary>
sealed class Inscription : Layout
{
    private const float Gap = 8, HighForTwoLines = 80, LeadShare = .9f;

    private readonly Stagenode _leadPlace, _signPlace, _wordsPlace;

    public Inscription()
    {
        _leadPlace = new("Lead") { Lead };
        _signPlace = new("Sign") { Sign };
        _wordsPlace = new("Words") { Words };
    }

    /// <summary>What stands before the sign, in the same style.</summary>
    public Label Lead { get; } = new() { Fit = TextFit.Shrink, SmallestShare = .4f };

    public Picture Sign { get; } = new();
    public Label Words { get; } = new() { Fit = TextFit.Shrink, SmallestShare = .4f };

    /// <summary>As a share of the type's size.</summary>
    public float SignSize { get; init; } = 1.45f;

    protected override void Awake()
    {
        Node.Add(_leadPlace);
        Node.Add(_signPlace);
        Node.Add(_wordsPlace);
    }

    protected override void Look(ref HashCode look)
    {
        look.Add(Node.Size);
        look.Add(PlayerCulture.IsRightToLeft);
        look.Add(Lead.Text);
        look.Add(Words.Text);
        look.Add(Words.Style);
        look.Add(Sign.Sprite);
    }

    protected override void Arrange()
    {
        // An earlier pass may have left the words wrapping, so this is reset before measuring. The
        // lead needs its style first too, because its width depends on it.
        Words.Fit = TextFit.Shrink;
        Lead.Style = Words.Style;
        Lead.Color = Words.Color;
        var lead = Measure(Lead);
        var sign = Sign.Sprite == null ? 0 : Words.Style.Size * SignSize;
        var words = Measure(Words);
        var gap = sign > 0 && words > 0 ? Gap : 0;
        // Both get smaller together, and keep away from the ends.
        var tight = Math.Min(1, (Node.Size.X * LeadShare - sign - gap - 2 * Gap) / (lead + words));
        if (lead > 0)
        {
            lead = lead * tight;
            words = words * tight;
        }
        var leadRoom = lead > 0 ? lead + 2 * Gap : 0;
        var room = Node.Size.X - sign - gap - leadRoom;
        // Without a lead, the words are still at full width here. In a room of 334, words of 400
        // shrink to one line, while words above 501 wrap if the node is high enough.
        if (words > room * 1.5f && Node.Size.Y >= HighForTwoLines) Words.Fit = TextFit.WrapAndShrink;
        words = Math.Min(words, room);
        var left = -(leadRoom + sign + gap + words) / 2;
        // Distances are counted from the centre, so changing the sign of each position mirrors the
        // whole row.
        var side = PlayerCulture.IsRightToLeft ? -1 : 1;
        _leadPlace.Active = lead > 0;
        _leadPlace.Size = new(lead, Node.Size.Y);
        _leadPlace.Position = new(side * (left + lead / 2), 0);
        left += leadRoom;
        _signPlace.Active = sign > 0;
        _signPlace.Size = new(sign);
        _signPlace.Position = new(side * (left + sign / 2), 0);
        _wordsPlace.Size = new(words, Node.Size.Y);
        _wordsPlace.Position = new(side * (left + sign + gap + words / 2), 0);
    }

    /// <summary>
    /// An empty text counts as 0, which also removes its gap.
    /// </summary>
    private static float Measure(Label words) => words.Text.Length == 0 ? 0 : MathF.Ceiling(words.PreferredSize.X) + 1;
}
