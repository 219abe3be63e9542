using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>An offer as wide as the page, with its name, its contents, and the price on the lower edge.</summary>
internal sealed class OfferPanel(CombinedText name, IReadOnlyList<Reward> contents, PriceButton price) : Widget
{
    private const int MaxColumns = 5, MaxColumnsBeside = 3;
    private const float NameHeight = 72, TextHeight = 48, SlotsHeight = 208, SlotsHeightBeside = 312, PictureSize = 420;

    /// <summary>How far the tag of a sale extends into the line with the name.</summary>
    private const float TagReach = 176;

    /// <summary>Shown on the left, beside everything else.</summary>
    public Sprite? Picture { get; init; }

    /// <summary>A line below the name.</summary>
    public CombinedText Text { get; init; } = CombinedText.Empty;

    public bool IsSale { get; init; }

    /// <summary>The time until the offer ends.</summary>
    public Countdown? Ends { get; init; }

    /// <summary>The node that the contents come out of when the player opens them.</summary>
    public Stagenode Thing { get; } = new("Thing");

    public override Vector2 PreferredSize =>
        new(1080 - 2 * Grid.Margin, Grid.Gap + NameHeight + Line + Grid.Gap + ContentsHeight + Grid.Gap + price.PreferredSize.Y);

    /// <summary>With a picture beside them, the contents are larger, too.</summary>
    private float ContentsHeight => Picture == null ? SlotsHeight : SlotsHeightBeside;

    private float Line => !Text.IsEmpty ? TextHeight : 0;

    protected override void Build()
    {
        var width = Node.Size.X;
        var top = Node.Size.Y / 2;
        var foot = price.PreferredSize.Y / 2;
        var left = Picture == null ? 0 : PictureSize;
        var room = width - left - 2 * Grid.Gap;
        var middle = left / 2f;
        var slab = Node.Size.Y - foot;
        var ground = new Stagenode("Slab", Rect.Around(0, foot / 2, width, slab)) { new Picture(SlabArt.Slab(ColorScheme.Hero, 48, 12)) };
        Node.Add(ground);
        // Signs may have been added to the panel before.
        ground.SiblingIndex = 0;
        if (Picture != null)
        {
            var place = new Vector2((PictureSize - width) / 2 + 16, foot / 2 + 12);
            Node.Add(new Stagenode("Light", Rect.Around(place, new(PictureSize * 1.3f))) { new Picture(HaloArt.Glow) { Color = Color.Hex(0xB79BFF, .34f) } });
            Thing.Size = new(PictureSize);
            Thing.Position = place;
            Thing.Add(new Picture(Picture));
        }
        Node.Add(Thing);

        var nameRoom = IsSale ? Math.Min(room, 2 * (width / 2 - TagReach - middle)) : room;
        Stack("Name", nameRoom, NameHeight, Grid.Gap, new Label(name, ColorScheme.Hero.TextStyle(Typography.Title)) { Fit = TextFit.Shrink });
        if (Line > 0) Stack("Text", room, TextHeight, 0, new Label(Text, ColorScheme.Hero.TextStyle(Typography.Tag)) { Fit = TextFit.Shrink });
        Stack("Contents", room, ContentsHeight, Grid.Gap, new RewardSlots(contents)
        {
            Columns = Math.Clamp(contents.Count, 1, Picture == null ? MaxColumns : MaxColumnsBeside),
            PopsUp = false,
        });
        Node.Add(price.In(Rect.Around(0, foot - Node.Size.Y / 2, 400, price.PreferredSize.Y)));
        if (Ends != null) Node.Add(Ends.In(Rect.Around(width / 2 - 150, foot - Node.Size.Y / 2 + 8, 240, 64)));
        Node.Add(new RtlLayout());
        if (IsSale) Node.Add(new SaleTag(Phrases.ShopSale).In(Rect.Around(width / 2 - 92, Node.Size.Y / 2 - 8, 208, 80)).Turned(8));

        void Stack(string part, float across, float height, float gap, Stagelet thing)
        {
            top -= gap + height;
            Node.Add(new Stagenode(part, Rect.Around(middle, top + height / 2, across, height)) { thing });
        }
    }
}
