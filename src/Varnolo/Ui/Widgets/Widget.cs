using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A building block for screens. A widget adds its contents to its node when it wakes. It can be used as if it were a node itself:
/// <c>new Stagenode("Panel") { new Counter(GemArt.Gem).At(40, 40) }</c>.
/// </summary>
public abstract class Widget : Stagelet, IPreferredSize
{
    /// <summary>The size to use if none is given.</summary>
    public abstract Vector2 PreferredSize { get; }

    /// <summary>Returns a node at this place, measured from the canvas's upper left corner as in <see cref="Grid"/>.</summary>
    public Stagenode At(float left, float top, float width = 0, float height = 0)
    {
        var size = PreferredSize;
        return In(Grid.Box(left, top, width > 0 ? width : size.X, height > 0 ? height : size.Y));
    }

    /// <summary>Returns a node at this place in its parent, measured from the parent's centre.</summary>
    public Stagenode In(Rect place) => new(GetType().Name, place) { this };

    public static implicit operator Stagenode(Widget widget) => widget.IsOnNode ? widget.Node : widget.In(Rect.Around(default, widget.PreferredSize));

    protected abstract void Build();

    protected sealed override void Awake() => Build();
}
