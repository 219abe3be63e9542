using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A part that screens are put together from. It is a component that furnishes its own node when it wakes; a widget on
/// no node yet stands for one: <c>new Stagenode("Panel") { new Counter(GemArt.Gem).At(40, 40) }</c>.
/// </summary>
public abstract class Widget : Stagelet, IPreferredSize
{
    /// <summary>The size that it has when nobody gives it one.</summary>
    public abstract Vector2 PreferredSize { get; }

    /// <summary>A node at this place, counted as in <see cref="Grid"/>: from the canvas's upper left corner.</summary>
    public Stagenode At(float left, float top, float width = 0, float height = 0)
    {
        var size = PreferredSize;
        return In(Grid.Box(left, top, width > 0 ? width : size.X, height > 0 ? height : size.Y));
    }

    /// <summary>A node at this place in its parent, counted from the parent's middle.</summary>
    public Stagenode In(Rect place) => new(GetType().Name, place) { this };

    public static implicit operator Stagenode(Widget widget) => widget.IsOnNode ? widget.Node : widget.In(Rect.Around(default, widget.PreferredSize));

    protected abstract void Build();

    protected sealed override void Awake() => Build();
}
