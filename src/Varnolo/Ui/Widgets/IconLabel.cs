using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>A sign and a text side by side, centred in the node. Long texts shrink.</summary>
sealed class IconLabel : Layout
{
    private const float Gap = 8, HighForTwoLines = 80;

    private readonly Stagenode _leadPlace, _signPlace, _wordsPlace;

    public IconLabel()
    {
        _leadPlace = new("Lead") { Prefix };
        _signPlace = new("Sign") { Icon };
        _wordsPlace = new("Words") { Label };
    }

    /// <summary>The text before the sign, in the same style.</summary>
    public Label Prefix { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    public Picture Icon { get; } = new();
    public Label Label { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    /// <summary>Relative to the font size.</summary>
    public float IconSize { get; init; } = 1.45f;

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
        look.Add(Prefix.Text);
        look.Add(Label.Text);
        look.Add(Label.Style);
        look.Add(Icon.Sprite);
    }

    protected override void Arrange()
    {
        Label.Fit = TextFit.Shrink;
        Prefix.Style = Label.Style;
        Prefix.Color = Label.Color;
        var lead = Measure(Prefix);
        var sign = Icon.Sprite == null ? 0 : Label.Style.Size * IconSize;
        var words = Measure(Label);
        var gap = sign > 0 && words > 0 ? Gap : 0;
        var leadGap = lead > 0 ? 2 * Gap : 0;
        var room = Node.Size.X - gap - leadGap;
        if (lead == 0 && words > (room - sign) * 1.5f && Node.Size.Y >= HighForTwoLines)
        {
            Label.Fit = TextFit.WrapAndShrink;
            words = room - sign;
        }
        else
        {
            // Shrink all parts together.
            var tight = Math.Min(1, room / Math.Max(1, lead + sign + words));
            lead *= tight;
            sign *= tight;
            words *= tight;
        }
        var leadRoom = lead + leadGap;
        var left = -(leadRoom + sign + gap + words) / 2;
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

    private static float Measure(Label words) => words.Text.Length == 0 ? 0 : MathF.Ceiling(words.PreferredSize.X) + 1;
}
