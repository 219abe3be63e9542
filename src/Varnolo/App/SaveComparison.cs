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

    private readonly Row[] _rows = [BuildHeadings(), .. FindDifferences(choice)];

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, _rows.Length * RowHeight + 2 * Padding);

    private float RowHeight => Math.Min(MaxRowHeight, MaxTotalHeight / _rows.Length);

    protected override void Build()
    {
        var columnOffset = (Node.Size.X - ColumnWidth) / 2 - Padding;
        Node.Add(new Picture(SlabArt.Socket));
        var pictureSize = RowHeight - 16;
        for (var i = 0; i < _rows.Length; i++)
        {
            var row = _rows[i];
            var y = Node.Size.Y / 2 - Padding - (i + .5f) * RowHeight;
            Node.Add(new Stagenode("Row", Rect.Around(0, y, Node.Size.X, RowHeight))
            {
                new Stagenode("Here", Rect.Around(-columnOffset, 0, ColumnWidth, RowHeight)) { row.Here },
                new Stagenode("Picture", Rect.Around(0, 0, pictureSize, pictureSize)) { new Picture(row.Picture) },
                new Stagenode("In the cloud", Rect.Around(columnOffset, 0, ColumnWidth, RowHeight)) { row.InCloud },
                new RtlLayout(),
            });
        }
    }

    private static Row BuildHeadings() => new(
        Picture: null,
        Here: new Label(Phrases.SaveHere, Typography.Caption) { Fit = TextFit.Shrink },
        InCloud: new Label(Phrases.SaveInCloud, Typography.Caption) { Fit = TextFit.Shrink });

    /// <summary>Returns a row for the level, one for the stars, and one for everything else in which the saves differ.</summary>
    private static IEnumerable<Row> FindDifferences(SaveChoice choice)
    {
        var (here, inCloud) = choice;
        var moreHere = here.FindSurplusOver(inCloud).ToArray();
        var moreInCloud = inCloud.FindSurplusOver(here).ToArray();
        var differences = moreHere.Concat(moreInCloud).ToLookup(static thing => thing.Kind, static thing => thing.Id);
        yield return Compare(BoostArt.Tile(ColorScheme.Player, MenuIcons.Map), PossessionKind.Level);
        yield return Compare(TreasureArt.Star, PossessionKind.Stars);
        if (differences.Contains(PossessionKind.Gems)) yield return Compare(GemArt.Gem, PossessionKind.Gems);
        if (differences.Contains(PossessionKind.Coins)) yield return Compare(TreasureArt.Coin, PossessionKind.Coins);
        foreach (var id in differences[PossessionKind.Boost]) yield return CompareBoost(id);
        // The saves may have the same number of these items, but different ones. So each column shows how many the other save lacks.
        if (differences.Contains(PossessionKind.Look)) yield return CompareDifferences(MenuIcons.Style, PossessionKind.Look);
        if (differences.Contains(PossessionKind.Purchase)) yield return CompareDifferences(MenuIcons.Shop, PossessionKind.Purchase);

        Row Compare(Sprite picture, PossessionKind kind) =>
            BuildRow(picture, here.Count(kind), inCloud.Count(kind), static amount => Numbers.Write(amount));

        Row CompareBoost(string id) => BuildRow(
            BoostKind.Find(id)!.Tile,
            here.Count(PossessionKind.Boost, id),
            inCloud.Count(PossessionKind.Boost, id),
            static amount => Numbers.Write(amount));

        Row CompareDifferences(Sprite icon, PossessionKind kind) => BuildRow(
            BoostArt.Tile(ColorScheme.Lilac, icon),
            moreHere.Count(thing => thing.Kind == kind),
            moreInCloud.Count(thing => thing.Kind == kind),
            static amount => Phrases.NumberPlus(amount));
    }

    /// <summary>Builds a row that compares two numbers. The smaller one is shown in a softer colour.</summary>
    private static Row BuildRow(Sprite picture, int here, int inCloud, Func<int, CombinedText> format)
    {
        return new Row(picture, BuildNumber(here, isSmaller: here < inCloud), BuildNumber(inCloud, isSmaller: inCloud < here));

        Label BuildNumber(int number, bool isSmaller) =>
            new(format(number), Typography.Plain with { Color = isSmaller ? Typography.Soft : Color.White }) { Fit = TextFit.Shrink };
    }

    /// <param name="Picture">What the row compares, or null for the headings.</param>
    private sealed record Row(Sprite? Picture, Label Here, Label InCloud);
}
