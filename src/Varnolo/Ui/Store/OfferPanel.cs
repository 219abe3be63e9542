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

    /// <summary>The node with the picture, if there is one. The contents come out of it when the player opens them.</summary>
    public Stagenode PictureNode { get; } = new("Picture");

    public override Vector2 PreferredSize =>
        new(Grid.Width, Grid.Gap + NameHeight + ActualTextHeight + Grid.Gap + ContentsHeight + Grid.Gap + price.PreferredSize.Y);

    /// <summary>The height of the contents. They are larger beside a picture.</summary>
    private float ContentsHeight => Picture == null ? SlotsHeight : SlotsHeightBeside;

    private float ActualTextHeight => Text.IsEmpty ? 0 : TextHeight;

    /// <summary>How far the price extends below the slab.</summary>
    private float Overhang => price.PreferredSize.Y / 2;

    // The edges of the panel. All positions are relative to its centre.
    private float Right => Node.Size.X / 2;
    private float Left => -Right;
    private float Top => Node.Size.Y / 2;

    /// <summary>The lower edge of the slab. The price covers it.</summary>
    private float SlabBottom => Overhang - Top;

    protected override void Build()
    {
        AddSlab();
        if (Picture != null) PlacePicture(Picture);
        Node.Add(PictureNode);
        AddNameAndContents();

        Node.Add(price.In(Rect.Around(0, SlabBottom, 400, price.PreferredSize.Y)));
        if (Ends != null) Node.Add(Ends.In(Rect.Around(Right - 150, SlabBottom + 8, 240, 64)));
        Node.Add(new RtlLayout());
        if (IsSale) Node.Add(new SaleTag(Phrases.ShopSale).In(Rect.Around(Right - 92, Top - 8, 208, 80)).Turned(8));
    }

    private void AddSlab()
    {
        var place = Rect.Around(0, Overhang / 2, Node.Size.X, Node.Size.Y - Overhang);
        var slab = new Stagenode("Slab", place) { new Picture(SlabArt.Slab(ColorScheme.Hero, 48, 12)) };
        Node.Add(slab);
        // Badges may already have been added to the panel, and must stay in front.
        slab.SiblingIndex = 0;
    }

    private void PlacePicture(Sprite picture)
    {
        var slabMiddle = (SlabBottom + Top) / 2;
        var place = new Vector2(Left + PictureSize / 2 + 16, slabMiddle + 12);
        Node.Add(new Stagenode("Light", Rect.Around(place, new(PictureSize * 1.3f))) { new Picture(HaloArt.Glow) { Color = Color.Hex(0xB79BFF, .34f) } });
        PictureNode.Size = new(PictureSize);
        PictureNode.Position = place;
        PictureNode.Add(new Picture(picture));
    }

    /// <summary>Adds the column with the name, the text and the contents, to the right of the picture if there is one.</summary>
    private void AddNameAndContents()
    {
        var pictureWidth = Picture == null ? 0 : PictureSize;
        var columnWidth = Node.Size.X - pictureWidth - 2 * Grid.Gap;
        var columnX = pictureWidth / 2;
        // The name is centred in the column, so the sale tag takes away as much room on its left as on its right.
        var widthBesideTag = 2 * (Right - TagReach - columnX);
        var nameWidth = IsSale ? Math.Min(columnWidth, widthBesideTag) : columnWidth;
        var top = Top;
        AddBelow("Name", nameWidth, NameHeight, Grid.Gap, new Label(name, ColorScheme.Hero.TextStyle(FontSize.Title)) { Fit = TextFit.Shrink });
        if (!Text.IsEmpty) AddBelow("Text", columnWidth, TextHeight, 0, new Label(Text, ColorScheme.Hero.TextStyle(FontSize.Tag)) { Fit = TextFit.Shrink });
        AddBelow("Contents", columnWidth, ContentsHeight, Grid.Gap, new RewardSlots(contents)
        {
            Columns = Math.Clamp(contents.Count, 1, Picture == null ? MaxColumns : MaxColumnsBeside),
            PopsUp = false,
        });

        void AddBelow(string part, float partWidth, float height, float gap, Stagelet content)
        {
            top -= gap + height;
            Node.Add(new Stagenode(part, Rect.Around(columnX, top + height / 2, partWidth, height)) { content });
        }
    }
}
