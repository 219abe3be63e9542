using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Enlarges a bar above or below the menus in wide windows, as far as the menus leave room for it.</summary>
/// <param name="fixedY">The height, relative to the node's centre, that stays where it is.</param>
internal sealed class WideBar(float scale, float fixedY) : Layout
{
    private Vector2 _position;

    private float Scale => Grid.IsWide(Stage.View.Visible) ? scale : 1;

    protected override void Awake() => _position = Node.AnchoredPosition;

    protected override void AddToHash(ref HashCode hash) => hash.Add(Scale);

    protected override void Arrange()
    {
        Node.AnchoredPosition = _position + new Vector2(0, fixedY * (1 - Scale));
        Node.Scale = new(Scale);
        Node.ArtScale = Scale;
    }
}
