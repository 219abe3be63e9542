using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The text of a popup, in as many lines as it needs.</summary>
public sealed class Paragraph(CombinedText text) : Widget
{
    private readonly Label _label = new(text, Typography.Text) { Fit = TextFit.Wrap };

    public CombinedText Text { set => _label.Phrase = value; }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 0);

    protected override void Build() => Node.Add(_label);
}
