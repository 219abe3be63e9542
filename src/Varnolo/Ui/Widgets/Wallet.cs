/*
 * Lines its counters up in the columns of the grid, each over the full height of the node.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Counters side by side at the top of every screen, usually three.</summary>
public sealed class Wallet(params Counter[] counters) : Widget
{
    public override Vector2 PreferredSize => new(Grid.Width, 72);

    public Counter FirstCounter => counters[0];

    protected override void Build()
    {
        for (var i = 0; i < counters.Length; i++)
        {
            var (left, width) = Grid.Column(i, counters.Length, 0, Node.Size.X);
            // Columns start at the left edge, but In measures from the centre, so half the width
            // is subtracted.
            Node.Add(counters[i].In(Rect.Around(left + width / 2 - Node.Size.X / 2, 0, width, Node.Size.Y)));
        }
    }
}
