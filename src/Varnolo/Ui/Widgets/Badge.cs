using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Shows a count, or that something is new. It overlaps the upper right corner of a node and is hidden at 0.</summary>
public sealed class Badge(int count = 0) : Widget
{
    private const int Max = 99;

    private readonly Stagenode _face = new("Face");
    private readonly ClipPlayer _pop = new(Motions.Pop);
    private readonly Label _text = new() { Fit = TextFit.Shrink };

    public int Count
    {
        get;
        set
        {
            field = value;
            Show(value);
        }
    } = count;

    public override Vector2 PreferredSize => new(64);

    /// <summary>Returns a node that sits on the upper right corner of its parent.</summary>
    public Stagenode OnCorner(float side = 64)
    {
        var node = In(Rect.Around(-side * .12f, -side * .12f, side, side));
        node.Anchor = Vector2.One;
        return node;
    }

    protected override void Build()
    {
        _text.Style = ColorScheme.Opponent.TextStyle(Node.Size.Y * .6f);
        _face.Add(new Picture(SlabArt.Slab(ColorScheme.Opponent, SlabArt.Pill, depth: 6)));
        _face.Add(_pop);
        _face.Add(new Stagenode("Count") { _text }.Fill(6));
        Node.Add(_face.Fill());
        Show(Count);
    }

    // Otherwise, a badge that is hidden while it pops up would stay small.
    protected override void OnDisable() => _pop.Pose(Motions.Pop, atEnd: true);

    private void Show(int count)
    {
        if (!IsOnNode) return;
        var text = count > Max ? Phrases.NumberOrMore(Max) : count;
        _face.Active = count > 0;
        var hasChanged = _text.Phrase is { } last && !text.Equals(last);
        _text.Phrase = text;
        if (hasChanged && IsRunning) _pop.Play();
    }
}
