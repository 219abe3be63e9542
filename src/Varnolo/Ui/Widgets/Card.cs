using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Shows something to buy, win or collect, with its picture, amount and price. Offers are violet, except for the best one, which is gold. Collected items have
/// a frame that shows their rarity.
/// </summary>
public sealed class Card(Sprite picture) : Widget
{
    private const float Margin = 24;

    /// <summary>The size of a board's miniature in wide windows.</summary>
    private static readonly Vector2 SidewaysBoard = new(176, 139);

    private static readonly Color GlowColor = Color.Hex(0xB79BFF, .3f), Dimmed = new(.52f, .48f, .74f);

    private readonly Picture _picture = new(picture);
    private readonly Stagenode _pictureNode = new("Picture");
    private readonly Stagenode _chosen = new("Chosen") { Active = false }, _inUse = new("Owned") { Active = false }, _new = new("New") { Active = false };

    /// <summary>The amount, in the card's largest font, for example "700" or "×3".</summary>
    public CombinedText Amount { get; init; } = CombinedText.Empty;

    /// <summary>The icon of the currency, if the amount is a price.</summary>
    public Sprite? Currency { get; init; }

    public CombinedText Name { get; init; } = CombinedText.Empty;

    /// <summary>The contents of a chest or bundle, shown small.</summary>
    public IReadOnlyList<Reward> Contents { get; init; } = [];

    public PriceButton? Price { get; init; }

    /// <summary>The price without the discount, shown crossed out.</summary>
    public CombinedText OldPrice { get; init; } = CombinedText.Empty;

    /// <summary>Shown in the middle of the upper edge, for example "BEST VALUE".</summary>
    public CombinedText Tag { get; init; } = CombinedText.Empty;

    /// <summary>Today's discount, for example "−50%".</summary>
    public CombinedText Sale { get; init; } = CombinedText.Empty;

    /// <summary>When the item is unlocked, for example "LEVEL 40". Until then the picture is dimmed behind a padlock.</summary>
    public CombinedText Lock { get; init; } = CombinedText.Empty;

    /// <summary>Whether the picture is the miniature of a board. In wide windows, it lies sideways, as the board does in a match.</summary>
    public bool IsBoard { get; init; }

    /// <summary>Whether the player has run out of the item.</summary>
    public bool IsEmpty { get; init; }

    public bool IsNew { get => _new.Active; set => _new.Active = value; }

    /// <summary>Whether this is the best of several offers. Shown in gold.</summary>
    public bool IsBest { get; init; }

    /// <summary>The frame of a collected item; null for an offer.</summary>
    public RarityLook? Rarity { get; init; }

    public Action? Clicked { get; init; }

    /// <summary>The node with the picture, for effects that come out of it.</summary>
    public Stagenode PictureNode => _pictureNode;

    /// <summary>Whether the player uses the item at the moment. Shown by a blue tick.</summary>
    public bool IsInUse { get => _inUse.Active; set => _inUse.Active = value; }

    /// <summary>Whether the card is selected. Shown by a golden glow.</summary>
    public bool IsChosen { get => _chosen.Active; set => _chosen.Active = value; }

    public override Vector2 PreferredSize => new(232, Price == null ? 296 : 416);

    private bool IsLocked => !Lock.IsEmpty;
    private ColorScheme OfferColors => IsBest ? ColorScheme.Sun : ColorScheme.Panel;

    protected override void Build()
    {
        Node.Add(new Picture(GetBackground()));
        if (Clicked != null) Node.Add(new Button(Clicked));
        BuildPicture(BuildFooter());
        BuildTags(Node.Size / 2);
    }

    private Sprite GetBackground()
    {
        if (Rarity == null) return SlabArt.Slab(OfferColors, corner: 48, depth: 12);
        return CardArt.Tile(IsLocked ? RarityLook.Locked : Rarity);
    }

    /// <summary>Adds the price, amount and name from the bottom up. Returns their total height.</summary>
    private float BuildFooter()
    {
        var width = Node.Size.X;
        var height = Margin;
        if (Price != null)
        {
            AddAbove("Price", 2 * FontSize.Line, Price);
            if (!OldPrice.IsEmpty) AddAbove("Old price", 40, new OldPrice(OldPrice));
            height += 12;
        }
        if (Contents.Count > 0)
        {
            AddAbove("Contents", 128, new RewardSlots(Contents) { PopsUp = false });
            height += 12;
        }
        if (IsLocked)
        {
            var row = AddAbove("Lock", 48, new Label(Lock, Typography.Bold(FontSize.Tag)) { Fit = TextFit.Shrink });
            // Long levels would touch the frame, which is more noticeable on large cards.
            var narrowArea = Rect.Around(row.Position, row.Size - new Vector2(Margin, 0));
            row.Add(new ResizesInWideWindows(_ => narrowArea));
        }
        if (!Amount.IsEmpty) AddAbove("Amount", 72, BuildAmount());
        if (!Name.IsEmpty) AddAbove("Name", 52, new Label(Name, Typography.Plain) { Fit = TextFit.Shrink });
        return height;

        Stagenode AddAbove(string name, float rowHeight, Stagelet content)
        {
            var isNarrow = width < 300;
            var rowWidth = width - (isNarrow ? 16 : 2 * Margin);
            var area = Rect.Around(0, height + rowHeight / 2 - Node.Size.Y / 2, rowWidth, rowHeight);
            var node = new Stagenode(name, area) { content };
            Node.Add(node);
            height += rowHeight;
            return node;
        }
    }

    private Stagelet BuildAmount()
    {
        var style = OfferColors.TextStyle(FontSize.Title);
        if (Currency == null) return new Label(Amount, style) { Fit = TextFit.Shrink };
        return new IconLabel { Icon = { Sprite = Currency }, IconSize = .85f, Label = { Phrase = Amount, Style = style } };
    }

    /// <summary>Returns the space that keeps the picture away from the card's frame, tag, edge and shadow. The sides are counted together.</summary>
    private (float Sides, float Above, float Below) GetPictureMargins()
    {
        var hasFrame = Rarity != null;
        if (hasFrame) return (Sides: 72, Above: 22, Below: 14);
        return (Sides: 40, Above: Tag.IsEmpty ? 28 : 48, Below: 16);
    }

    private void BuildPicture(float footerHeight)
    {
        var pictureSize = picture.Size == default ? Vector2.One : picture.Size;
        var (sides, above, below) = GetPictureMargins();
        var room = new Vector2(Node.Size.X - sides, Node.Size.Y - footerHeight - above - below);
        var largestScale = Math.Min(room.X / pictureSize.X, room.Y / pictureSize.Y);
        var size = pictureSize * largestScale;
        var middle = new Vector2(0, footerHeight + below + room.Y / 2 - Node.Size.Y / 2);
        if (Rarity == null)
            Node.Add(new Stagenode("Light", Rect.Around(middle, new(size.Y * 1.4f)))
            {
                new Picture(HaloArt.Glow) { Color = IsBest ? new(1, 1, 1, .55f) : GlowColor },
            });
        _pictureNode.Size = size;
        _pictureNode.Position = middle;
        if (IsBoard) _pictureNode.Add(new ResizesInWideWindows(_ => Rect.Around(middle, SidewaysBoard)));
        _pictureNode.Add(_picture);
        Node.Add(_pictureNode);
        if (IsLocked || IsEmpty) _picture.Color = Dimmed;
        if (!IsLocked) return;
        Node.Add(new LockDisplay().In(Rect.Around(middle, new(88))));
    }

    /// <summary>Adds the tags and the tick on the card's edge.</summary>
    private void BuildTags(Vector2 corner)
    {
        _chosen.Add(new Picture(CardArt.Chosen));
        Node.Add(_chosen.Fill());
        _inUse.Size = new(72);
        _inUse.Position = corner - new Vector2(24);
        _inUse.Add(new Picture(SlabArt.Slab(ColorScheme.Player, SlabArt.Pill, depth: 6)));
        _inUse.Add(new Stagenode("Check") { new Picture(IconArt.Check) }.Fill(12));
        Node.Add(_inUse);
        if (!Tag.IsEmpty)
        {
            var tag = new Tag(Tag);
            // Don't let long tags reach those of the neighbours.
            var width = Math.Min(tag.PreferredSize.X, Node.Size.X + Grid.Gap - 4);
            Node.Add(tag.In(Rect.Around(0, corner.Y, width, tag.PreferredSize.Y)));
        }
        var newTag = new Tag(Phrases.CardNew);
        _new.Size = newTag.PreferredSize;
        _new.Position = corner - new Vector2(52, 16);
        _new.Add(newTag);
        Node.Add(_new.Turned(12));
        if (Sale.IsEmpty) return;
        var sale = new SaleTag(Sale);
        var size = sale.PreferredSize * Math.Min(1, Node.Size.X / 300);
        Node.Add(sale.In(Rect.Around(corner - new Vector2(size.X * .42f, -4), size)).Turned(8));
    }
}
