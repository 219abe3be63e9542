using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Save;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Two saves side by side: the player's progress in each, and everything else in which they differ.</summary>
internal sealed class SaveComparison(SaveChoice choice) : Widget
{
    private const float MaxRowHeight = 80, MaxTotalHeight = 640, ColumnWidth = 260, Padding = 16;

    private readonly (Sprite? Picture, Label Here, Label InCloud)[] _rows =
        [(null, new(Phrases.SaveHere, Typography.Caption), new(Phrases.SaveInCloud, Typography.Caption)), .. FindRows(choice)];

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, _rows.Length * RowHeight + 2 * Padding);

    private float RowHeight => Math.Min(MaxRowHeight, MaxTotalHeight / _rows.Length);

    protected override void Build()
    {
        var columnOffset = (Node.Size.X - ColumnWidth) / 2 - Padding;
        Node.Add(new Picture(SlabArt.Socket));
        foreach (var (i, (picture, here, inCloud)) in _rows.Index())
        {
            here.Fit = TextFit.Shrink;
            inCloud.Fit = TextFit.Shrink;
            Node.Add(new Stagenode("Row", Rect.Around(0, Node.Size.Y / 2 - Padding - (i + .5f) * RowHeight, Node.Size.X, RowHeight))
            {
                new Stagenode("Here", Rect.Around(-columnOffset, 0, ColumnWidth, RowHeight)) { here },
                new Stagenode("Picture", Rect.Around(0, 0, RowHeight - 16, RowHeight - 16)) { new Picture(picture) },
                new Stagenode("In the cloud", Rect.Around(columnOffset, 0, ColumnWidth, RowHeight)) { inCloud },
                new RtlLayout(),
            });
        }
    }

    private static IEnumerable<(Sprite?, Label, Label)> FindRows(SaveChoice choice)
    {
        var (here, inCloud) = choice;
        var (onlyHere, onlyInCloud) = (here.FindMoreThan(inCloud).ToArray(), inCloud.FindMoreThan(here).ToArray());
        var differences = onlyHere.Concat(onlyInCloud).ToLookup(static thing => thing.Kind, static thing => thing.Id);
        yield return Compare(BoostArt.Tile(ColorScheme.Player, MenuIcons.Map), PossessionKind.Level);
        yield return Compare(TreasureArt.Star, PossessionKind.Stars);
        foreach (var id in differences[PossessionKind.Gems]) yield return Compare(GemArt.Gem, PossessionKind.Gems, id);
        foreach (var id in differences[PossessionKind.Coins]) yield return Compare(TreasureArt.Coin, PossessionKind.Coins, id);
        foreach (var id in differences[PossessionKind.Boost]) yield return Compare(BoostKind.Find(id)!.Tile, PossessionKind.Boost, id);
        // The saves may have the same number of these items, but different ones. So each column shows how many the other save lacks.
        if (differences.Contains(PossessionKind.Look)) yield return CompareDifferences(MenuIcons.Style, PossessionKind.Look);
        if (differences.Contains(PossessionKind.Purchase)) yield return CompareDifferences(MenuIcons.Shop, PossessionKind.Purchase);

        (Sprite?, Label, Label) Compare(Sprite picture, PossessionKind kind, string id = "") =>
            BuildRow(picture, here.Count(kind, id), inCloud.Count(kind, id), static amount => Numbers.Write(amount));

        (Sprite?, Label, Label) CompareDifferences(Sprite icon, PossessionKind kind) => BuildRow(
            BoostArt.Tile(ColorScheme.Lilac, icon), onlyHere.Count(thing => thing.Kind == kind), onlyInCloud.Count(thing => thing.Kind == kind),
            static amount => Phrases.NumberPlus(amount));
    }

    /// <summary>Builds a row that compares two numbers. The smaller one is shown in a softer colour.</summary>
    private static (Sprite?, Label, Label) BuildRow(Sprite picture, int here, int inCloud, Func<int, CombinedText> format) => (
        picture,
        new(format(here), Typography.Plain with { Color = here < inCloud ? Typography.Soft : Color.White }),
        new(format(inCloud), Typography.Plain with { Color = inCloud < here ? Typography.Soft : Color.White }));
}
