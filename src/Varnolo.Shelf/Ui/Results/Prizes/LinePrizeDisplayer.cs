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
        var (width, height) = (Node.Size.X, Node.Size.Y);
        // The icon is a square at the left end. The text fills the rest of the line.
        Node.Add(new Stagenode("Icon", Rect.Around((height - width) / 2, 0, height, height)) { new Picture(face.Reward.Picture) });
        Node.Add(new Stagenode("Info", Rect.Around((height + Grid.Gap) / 2, 0, width - height - Grid.Gap, height))
        {
            new Label(Describe(face), Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink },
        });
    }

    /// <summary>Returns the amount with the prefix instead of its own sign or, for a prize without an amount, the name.</summary>
    private CombinedText Describe(PrizeFace face)
    {
        var amount = face.Reward.Amount;
        if (amount.IsEmpty) return face.Name;
        // Rewards write their amount as "+5" or "×5".
        var number = amount.ToString().TrimStart('+', '×');
        return CombinedText.Untranslated($"{prefix}{number}");
    }
}
