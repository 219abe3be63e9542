using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>An icon and a text side by side, centred in the node. Long texts shrink, or wrap if the node is high enough.</summary>
sealed class IconLabel : Layout
{
    private const float Gap = 8, MinHeightForTwoLines = 80;

    /// <summary>How many times longer than the available space a text can be before it wraps instead of shrinking.</summary>
    private const float MaxOverlength = 1.5f;

    private readonly Stagenode _prefixIconNode, _prefixNode, _iconNode, _labelNode;

    public IconLabel()
    {
        _prefixIconNode = new("Lead sign") { PrefixIcon };
        _prefixNode = new("Lead") { Prefix };
        _iconNode = new("Sign") { Icon };
        _labelNode = new("Words") { Label };
    }

    /// <summary>An icon before the prefix.</summary>
    public Picture PrefixIcon { get; } = new();

    /// <summary>The text before the icon, in the same style.</summary>
    public Label Prefix { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    public Picture Icon { get; } = new();
    public Label Label { get; } = new() { Fit = TextFit.Shrink, MinScale = .4f };

    /// <summary>The size of the icon relative to the font size.</summary>
    public float IconSize { get; init; } = 1.45f;

    protected override void Awake()
    {
        Node.Add(_prefixIconNode);
        Node.Add(_prefixNode);
        Node.Add(_iconNode);
        Node.Add(_labelNode);
    }

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Node.Size);
        hash.Add(PlayerCulture.IsRightToLeft);
        hash.Add(PrefixIcon.Sprite);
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
        var prefixIconWidth = Measure(PrefixIcon);
        var prefixWidth = Measure(Prefix);
        var iconWidth = Measure(Icon);
        var labelWidth = Measure(Label);
        var prefixIconGap = prefixIconWidth > 0 ? Gap : 0;
        var prefixGap = prefixWidth > 0 ? 2 * Gap : 0;
        var iconGap = iconWidth > 0 && labelWidth > 0 ? Gap : 0;
        var availableWidth = Node.Size.X - iconGap - prefixGap - prefixIconGap;

        var isTooLong = labelWidth > (availableWidth - iconWidth) * MaxOverlength;
        var canWrap = prefixWidth == 0 && Node.Size.Y >= MinHeightForTwoLines;
        if (isTooLong && canWrap)
        {
            Label.Fit = TextFit.WrapAndShrink;
            labelWidth = availableWidth - iconWidth;
        }
        else
        {
            // Shrink all parts together.
            var scale = Math.Min(1, availableWidth / Math.Max(1, prefixIconWidth + prefixWidth + iconWidth + labelWidth));
            prefixIconWidth *= scale;
            prefixWidth *= scale;
            iconWidth *= scale;
            labelWidth *= scale;
        }

        _prefixIconNode.Active = prefixIconWidth > 0;
        _prefixNode.Active = prefixWidth > 0;
        _iconNode.Active = iconWidth > 0;
        var left = -(prefixIconWidth + prefixIconGap + prefixWidth + prefixGap + iconWidth + iconGap + labelWidth) / 2;
        Place(_prefixIconNode, left, new Vector2(prefixIconWidth));
        left += prefixIconWidth + prefixIconGap;
        Place(_prefixNode, left, new Vector2(prefixWidth, Node.Size.Y));
        left += prefixWidth + prefixGap;
        Place(_iconNode, left, new Vector2(iconWidth));
        left = left + iconWidth + iconGap;
        Place(_labelNode, left, new Vector2(labelWidth, Node.Size.Y));
    }

    /// <summary>Places a part at a distance from the centre or, in languages that are written from right to left, at the mirrored place.</summary>
    private static void Place(Stagenode part, float left, Vector2 size)
    {
        var direction = PlayerCulture.IsRightToLeft ? -1 : 1;
        part.Size = size;
        part.Position = new Vector2(direction * (left + size.X / 2), 0);
    }

    private float Measure(Picture icon) => icon.Sprite == null ? 0 : Label.Style.Size * IconSize;

    private static float Measure(Label label) => label.Text.Length == 0 ? 0 : MathF.Ceiling(label.PreferredSize.X) + 1;
}
