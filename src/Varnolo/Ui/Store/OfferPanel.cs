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

    /// <summary>How far the sale tag extends into the line with the name.</summary>
    private const float TagReach = 176;

    /// <summary>The picture to the left of the contents.</summary>
    public Sprite? Picture { get; init; }

    /// <summary>A line below the name.</summary>
    public CombinedText Text { get; init; } = CombinedText.Empty;

    public bool IsSale { get; init; }

    /// <summary>The time until the offer ends.</summary>
    public Countdown? Ends { get; init; }

    /// <summary>The node that the contents come out of when the player opens them.</summary>
    public Stagenode Thing { get; } = new("Thing");

    public override Vector2 PreferredSize =>
        new(Grid.Width, Grid.Gap + NameHeight + ActualTextHeight + Grid.Gap + ContentsHeight + Grid.Gap + price.PreferredSize.Y);

    /// <summary>The height of the contents. They are larger beside a picture.</summary>
    private float ContentsHeight => Picture == null ? SlotsHeight : SlotsHeightBeside;

    private float ActualTextHeight => Text.IsEmpty ? 0 : TextHeight;

    protected override void Build()
    {
        var width = Node.Size.X;
        var top = Node.Size.Y / 2;
        var overhang = price.PreferredSize.Y / 2;
        var left = Picture == null ? 0 : PictureSize;
        var contentWidth = width - left - 2 * Grid.Gap;
        var contentX = left / 2f;
        var slabHeight = Node.Size.Y - overhang;
        var slabNode = new Stagenode("Slab", Rect.Around(0, overhang / 2, width, slabHeight)) { new Picture(SlabArt.Slab(ColorScheme.Hero, 48, 12)) };
        Node.Add(slabNode);
        // Badges may already have been added to the panel, and must stay in front.
        slabNode.SiblingIndex = 0;
        if (Picture != null)
        {
            var place = new Vector2((PictureSize - width) / 2 + 16, overhang / 2 + 12);
            Node.Add(new Stagenode("Light", Rect.Around(place, new(PictureSize * 1.3f))) { new Picture(HaloArt.Glow) { Color = Color.Hex(0xB79BFF, .34f) } });
            Thing.Size = new(PictureSize);
            Thing.Position = place;
            Thing.Add(new Picture(Picture));
        }
        Node.Add(Thing);

        var nameWidth = IsSale ? Math.Min(contentWidth, 2 * (width / 2 - TagReach - contentX)) : contentWidth;
        Stack("Name", nameWidth, NameHeight, Grid.Gap, new Label(name, ColorScheme.Hero.TextStyle(Typography.Title)) { Fit = TextFit.Shrink });
        if (!Text.IsEmpty) Stack("Text", contentWidth, TextHeight, 0, new Label(Text, ColorScheme.Hero.TextStyle(Typography.Tag)) { Fit = TextFit.Shrink });
        Stack("Contents", contentWidth, ContentsHeight, Grid.Gap, new RewardSlots(contents)
        {
            Columns = Math.Clamp(contents.Count, 1, Picture == null ? MaxColumns : MaxColumnsBeside),
            PopsUp = false,
        });
        Node.Add(price.In(Rect.Around(0, overhang - Node.Size.Y / 2, 400, price.PreferredSize.Y)));
        if (Ends != null) Node.Add(Ends.In(Rect.Around(width / 2 - 150, overhang - Node.Size.Y / 2 + 8, 240, 64)));
        Node.Add(new RtlLayout());
        if (IsSale) Node.Add(new SaleTag(Phrases.ShopSale).In(Rect.Around(width / 2 - 92, Node.Size.Y / 2 - 8, 208, 80)).Turned(8));

        void Stack(string part, float partWidth, float height, float gap, Stagelet thing)
        {
            top -= gap + height;
            Node.Add(new Stagenode(part, Rect.Around(contentX, top + height / 2, partWidth, height)) { thing });
        }
    }
}
