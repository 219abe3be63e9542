using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// The panel of a popup: a headline, the body from top to bottom, the main action in green on the
/// lower edge, a second action above that, and a close button at the top right. Its size fits the
/// contents: in wide windows, a high body has two columns. The panel is only the visible part: its
/// owner must animate it, dim the screen and handle Escape.
/// </summary>
public sealed class PopupFrame(CombinedText headline) : Widget
{
    public const float Width = 880;

    /// <summary>The width of the panel's contents.</summary>
    public const float ContentWidth = Width - 2 * Grid.Inset;

    /// <summary>In wide windows, higher popups have two columns.</summary>
    private const float MaxHeightOfOneColumn = 1000;

    private const float HeroSize = 368, HeroOverlap = 148, Spacing = 32;

    private static readonly Color GlowColor = Color.Hex(0xB79BFF, .34f);

    private readonly Headline _headline = new(headline);
    private readonly Stagenode _body = new("Body");
    private readonly Picture _hero = new();

    public CombinedText Headline { set => _headline.Text = value; }

    /// <summary>Whether to keep the headline on one line, because its text changes or there is no room for a second line.</summary>
    public bool IsSteady { init => _headline.IsOneLine = value; }

    /// <summary>A large picture on the panel's upper edge that shows who or what the popup is about.</summary>
    public Sprite? Hero { get => _hero.Sprite; set => _hero.Sprite = value; }

    /// <summary>An animated avatar in place of the hero picture.</summary>
    public AvatarFrame? Person { get; init; }

    /// <summary>Lines between the headline and the body. In wide windows, they stay above both columns.</summary>
    public IReadOnlyList<Stagenode> Lead { get; init; } = [];

    public IReadOnlyList<Stagenode> Body { get; init; } = [];

    /// <summary>Whether the body is beside all other contents in wide windows, because it is large.</summary>
    public bool IsBodyApart { get => field && Body.Count > 0; init; }

    /// <summary>Lines between the body and the buttons. In wide windows, they stay below both columns.</summary>
    public IReadOnlyList<Stagenode> Foot { get; init; } = [];

    /// <summary>Something in front of the panel, outside the column of contents. Its position is relative to the panel's centre.</summary>
    public Stagenode? Front { get; init; }

    /// <summary>The main action: a <see cref="MainButton"/>, or a <see cref="PriceButton"/> with the main look.</summary>
    public Widget? Main { get; init; }

    public Widget? Second { get; init; }

    /// <summary>Called when the player taps the close button. If null, there is no button, and only the actions close the popup.</summary>
    public Action? Close { get; init; }

    /// <summary>Called when the player taps the help button. If null, there is no button.</summary>
    public Action? Help { get; init; }

    /// <summary>The colours of the panel. Events and offers have their own.</summary>
    public ColorScheme ColorScheme { get; init; } = ColorScheme.Panel;

    public override Vector2 PreferredSize => default;

    protected override void Build()
    {
        Node.Add(new PopupPlace(Measure));
        Node.Add(new Picture(SlabArt.Slab(ColorScheme, corner: 64, depth: 16)) { CatchesInput = true });
        Vector2 topCentre = new(.5f, 1), topRight = new(1, 1), topLeft = new(0, 1), bottomCentre = new(.5f, 0);
        const float topPadding = 48;
        // Only the column below the picture begins lower.
        var heroRoom = HasHero ? HeroOverlap + 24 - topPadding : 0;
        // The upper half of the main button is inside the panel.
        var bottomPadding = Main == null ? Grid.Inset : PillLook.Main.Size.Y / 2 + 40;
        Node.Add(new ColumnGroup
        {
            Padding = new(Grid.Inset, topPadding, Grid.Inset, bottomPadding), Spacing = Spacing, Gap = Grid.Inset, Align = new(.5f, 0),
            MaxHeight = IsBodyApart ? 0 : float.MaxValue, Apart = _body,
        });
        Node.Add(new LayoutItem { MinimumSize = new(Width, 0) });
        // Without a hero, the headline is beside the close button.
        var headlineInset = Close == null || HasHero ? 0 : 56;
        _headline.GetWidth = () => (IsBodyApart ? ContentWidth : Math.Max(ContentWidth, _body.Size.X)) - headlineInset;
        if (HasHero) Node.Add(new Stagenode("Room for the picture", Rect.Around(0, 0, 1, heroRoom - Spacing)));
        var headline = new Stagenode("Headline") { _headline };
        if (HasHero)
        {
            var heroPosition = new Vector2(0, HeroSize / 2 - HeroOverlap);
            AddOnEdge(Node, "Light", topCentre, heroPosition, size: new(HeroSize * 1.7f), new Picture(HaloArt.Glow) { Color = GlowColor }).Add(new IsAbove(headline));
            AddOnEdge(Node, "Hero", topCentre, heroPosition, size: new(HeroSize), (Stagelet?)Person ?? _hero).Add(new IsAbove(headline));
        }
        Node.Add(headline);
        Node.Add(Lead);
        AddBody(topPadding + heroRoom + bottomPadding);
        Node.Add(Foot);
        if (Second != null) Node.Add((Stagenode)Second);
        if (Main != null) AddOnEdge(Node, "Main", bottomCentre, position: default, Main.PreferredSize, Main);
        // Right-to-left languages mirror the panel, but not the corner buttons and what is in front of it.
        var front = new Stagenode("Front") { new LayoutItem { IsIgnored = true } }.Fill();
        Node.Add(front);
        Node.Add(new RtlLayout());
        if (Close != null) AddOnEdge(front, "Close", topRight, position: new(-16, -16), size: new(96), new RoundButton(IconArt.Close, Close));
        if (Help != null) AddOnEdge(front, "Help", topLeft, position: new(16, -16), size: new(96), new RoundButton(MenuIcons.Mystery, Help));
        if (Front != null) front.Add(Front);
    }

    private bool HasHero => Hero != null || Person != null;

    /// <summary>How far the things on the panel's edges reach above and below it.</summary>
    private (float Above, float Below) Overhang => (HasHero ? HeroSize - HeroOverlap : PopupPlace.CornerOverhang, (Main?.PreferredSize.Y ?? 0) / 2);

    /// <summary>Returns how far the panel and what is on its edges reach above and below its centre.</summary>
    private (float Above, float Below) Measure() => (Node.Size.Y / 2 + Overhang.Above, Node.Size.Y / 2 + Overhang.Below);

    private void AddBody(float padding)
    {
        if (Body.Count == 0) return;
        var secondHeight = Second == null ? 0 : Spacing + Second.PreferredSize.Y;
        var linesHeight = Lead.Concat(Foot).Sum(static line => line.PreferredSize.Y + Spacing);
        var heightOfRest = Overhang.Above + padding + Widgets.Headline.OneLineHeight + Spacing + linesHeight + secondHeight + Overhang.Below;
        _body.Add(new ColumnGroup { Spacing = Spacing, Gap = Grid.Inset, MaxHeight = MaxHeightOfOneColumn - heightOfRest });
        _body.Add(new RtlLayout());
        _body.Add(Body);
        Node.Add(_body);
    }

    /// <summary>Places something on the panel's edge, outside the columns of contents.</summary>
    /// <param name="parent">The panel, or a node of the same size.</param>
    /// <param name="position">Relative to the anchor.</param>
    private static Stagenode AddOnEdge(Stagenode parent, string name, Vector2 anchor, Vector2 position, Vector2 size, Stagelet content)
    {
        var node = new Stagenode(name, Rect.Around(position, size)) { new LayoutItem { IsIgnored = true }, content };
        node.Anchor = anchor;
        parent.Add(node);
        return node;
    }

    /// <summary>Keeps its node above the middle of the headline.</summary>
    private sealed class IsAbove(Stagenode headline) : Layout
    {
        protected override void AddToHash(ref HashCode hash) => hash.Add(headline.Position.X);

        protected override void Arrange() => Node.AnchoredPosition = Node.AnchoredPosition with { X = headline.Position.X };
    }
}
