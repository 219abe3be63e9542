/*
 * Draws one prize as a row, with a square icon at the left and the text filling the remaining
 * width.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Prizes;

/// <summary>A prize in a list, with its icon and its amount or name.</summary>
public sealed class LinePrizeDisplayer(Prize prize, string prefix = "") : Widget
{
    public override Vector2 PreferredSize => new(400, 72);

    protected override void Build()
    {
        var face = PrizeFace.Of(prize);
        var half = Node.Size / 2;
        // A leading plus or times sign is removed before the prefix is added, so "+50" with the
        // prefix "×" becomes "×50". Rewards without an amount show their name.
        var text = face.Reward.Amount.IsEmpty ? face.Name : CombinedText.Untranslated($"{prefix}{face.Reward.Amount.ToString().TrimStart('+', '×')}");
        // The icon is as wide as the row is high. At 400 by 72, its centre lies at 36 - 200 =
        // -164.
        Node.Add(new Stagenode("Icon", Rect.Around(half.Y - half.X, 0, Node.Size.Y, Node.Size.Y)) { new Picture(face.Reward.Picture) });
        Node.Add(new Stagenode("Info", Rect.Around(half.Y + Grid.Gap / 2, 0, Node.Size.X - Node.Size.Y - Grid.Gap, Node.Size.Y))
        {
            new Label(text, Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink },
        });
    }
}
