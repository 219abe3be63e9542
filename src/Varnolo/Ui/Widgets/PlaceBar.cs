using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Widgets;

/// <summary>A button in the bar below every menu, for example for the shop. It is raised while its menu is open, and may have a padlock.</summary>
public sealed class NavigationPlace(CombinedText name, Sprite icon) : Widget, IActivatable, ILockable
{
    /// <summary>The width of a button when the bar has few of them.</summary>
    public const float MaxWidth = 216;

    private readonly Picture _icon = new(icon);
    private readonly Stagenode _flat = new("Quiet"), _raised = new("Raised");
    private readonly LockDisplay _lock = new();
    private bool _isActive, _isLocked;

    public CombinedText Name => name;

    /// <summary>The number of new items in the menu that the button opens.</summary>
    public Badge Badge { get; } = new();

    public Discoverable News { get; } = new();

    public override Vector2 PreferredSize => new(MaxWidth, Canvas.Height - Grid.Bar);

    public void Activate(bool isActive)
    {
        _isActive = isActive;
        Refresh();
    }

    public void Lock(bool locked)
    {
        _isLocked = locked;
        Refresh();
    }

    protected override void Build()
    {
        _flat.Add(new Stagenode("Sign", Rect.Around(0, 28, 80, 80)) { _icon });
        _flat.Add(BuildName(y: -36, margin: 12, Typography.Caption));
        _flat.Add(_lock.In(Rect.Around(40, 4, 44, 44)));
        _raised.Add(new ClipPlayer(Motions.Rise) { PlaysOnEnable = true });
        _raised.Add(CreateStretched("Tab", y: 32, height: 192, margin: 4, new Picture(SlabArt.Slab(ColorScheme.Lilac, corner: 48, depth: 12))));
        _raised.Add(new Stagenode("Sign", Rect.Around(0, 56, 104, 104)) { new Picture(icon) });
        _raised.Add(BuildName(y: -24, margin: 20, ColorScheme.Lilac.TextStyle(FontSize.Tag)));
        Refresh();
        Node.Add(_flat.Fill());
        Node.Add(_raised.Fill());
        Node.Add(News.On(Badge.In(Rect.Around(56, 64, 56, 56))));
    }

    private Stagenode BuildName(float y, float margin, TextStyle style) =>
        CreateStretched("Name", y, height: 40, margin, new Label(name, style with { LetterSpacing = 0 }) { Fit = TextFit.Shrink });

    /// <summary>Returns a node that becomes narrower with the button, so that it doesn't overlap the neighbours.</summary>
    private static Stagenode CreateStretched(string part, float y, float height, float margin, Stagelet content)
    {
        var node = new Stagenode(part, Rect.Around(0, y, -2 * margin, height)) { content };
        node.AnchorMin = new(0, .5f);
        node.AnchorMax = new(1, .5f);
        return node;
    }

    private void Refresh()
    {
        _flat.Active = !_isActive;
        _raised.Active = _isActive;
        _lock.SetLocked(_isLocked);
        _icon.Color = Typography.Soft with { A = _isLocked ? .5f : 1 };
    }
}

/// <summary>The bar below every menu. Its buttons are centred.</summary>
public sealed class PlaceBar(params IReadOnlyList<Stagenode> places) : Widget
{
    private const float Margin = 24;

    public override Vector2 PreferredSize => new(Canvas.Width, Canvas.Height - Grid.Bar);

    /// <summary>Returns the bar at the bottom of the canvas.</summary>
    public Stagenode AtBottom() => At(0, Grid.Bar);

    /// <summary>Spaces the buttons evenly after some have been shown or hidden.</summary>
    public void Arrange()
    {
        var visibleCount = places.Count(static place => place.Active);
        var step = Math.Min(NavigationPlace.MaxWidth, (PreferredSize.X - Margin) / Math.Max(1, visibleCount));
        var x = (1 - visibleCount) * step / 2;
        foreach (var place in places.Where(static place => place.Active))
        {
            place.Size = place.Size with { X = step };
            place.Position = new(x, 0);
            x += step;
        }
    }

    protected override void Build()
    {
        var slab = new Picture(SlabArt.Slab(ColorScheme.Frame, corner: 48, depth: 0)) { CatchesInput = true };
        Node.Add(PagePart.Around(1792, scale: 1.15f));
        Node.Add(new Stagenode("Slab") { new FillsWindowBottom(upperEdge: 88), slab });
        Node.Add(places);
        Node.Add(new RtlLayout());
        Arrange();
    }
}
