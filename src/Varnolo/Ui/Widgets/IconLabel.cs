using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>An icon and a text side by side, centred in the node. Long texts shrink, or wrap if the node is high enough.</summary>
sealed class IconLabel : Layout
{
    private const float Gap = 8, MinHeightForTwoLines = 80;

    private readonly Stagenode _prefixNode, _iconNode, _labelNode;

    public IconLabel()
    {
        _prefixNode = new("Lead") { Prefix };
        _iconNode = new("Sign") { Icon };
        _labelNode = new("Words") { Label };
    }

    /// <summary>The text before the icon, in the same style.</summary>
    public Label Prefix { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    public Picture Icon { get; } = new();
    public Label Label { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    /// <summary>The size of the icon relative to the font size.</summary>
    public float IconSize { get; init; } = 1.45f;

    protected override void Awake()
    {
        Node.Add(_prefixNode);
        Node.Add(_iconNode);
        Node.Add(_labelNode);
    }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Node.Size);
        hash.Add(PlayerCulture.IsRightToLeft);
        hash.Add(Prefix.Text);
        hash.Add(Label.Text);
        hash.Add(Label.Style);
        hash.Add(Icon.Sprite);
    }

    protected override void Arrange()
    {
        Label.Fit = TextFit.Shrink;
        Prefix.Style = Label.Style;
        Prefix.Color = Label.Color;
        var prefixWidth = Measure(Prefix);
        var iconWidth = Icon.Sprite == null ? 0 : Label.Style.Size * IconSize;
        var labelWidth = Measure(Label);
        var gap = iconWidth > 0 && labelWidth > 0 ? Gap : 0;
        var prefixGap = prefixWidth > 0 ? 2 * Gap : 0;
        var availableWidth = Node.Size.X - gap - prefixGap;
        var isTooLong = labelWidth > (availableWidth - iconWidth) * 1.5f;
        var canWrap = prefixWidth == 0 && Node.Size.Y >= MinHeightForTwoLines;
        if (isTooLong && canWrap)
        {
            Label.Fit = TextFit.WrapAndShrink;
            labelWidth = availableWidth - iconWidth;
        }
        else
        {
            // Shrink all parts together.
            var scale = Math.Min(1, availableWidth / Math.Max(1, prefixWidth + iconWidth + labelWidth));
            prefixWidth *= scale;
            iconWidth *= scale;
            labelWidth *= scale;
        }
        var prefixSpace = prefixWidth + prefixGap;
        var left = -(prefixSpace + iconWidth + gap + labelWidth) / 2;
        var direction = PlayerCulture.IsRightToLeft ? -1 : 1;
        _prefixNode.Active = prefixWidth > 0;
        _prefixNode.Size = new(prefixWidth, Node.Size.Y);
        _prefixNode.Position = new(direction * (left + prefixWidth / 2), 0);
        left += prefixSpace;
        _iconNode.Active = iconWidth > 0;
        _iconNode.Size = new(iconWidth);
        _iconNode.Position = new(direction * (left + iconWidth / 2), 0);
        _labelNode.Size = new(labelWidth, Node.Size.Y);
        _labelNode.Position = new(direction * (left + iconWidth + gap + labelWidth / 2), 0);
    }

    private static float Measure(Label label) => label.Text.Length == 0 ? 0 : MathF.Ceiling(label.PreferredSize.X) + 1;
}
