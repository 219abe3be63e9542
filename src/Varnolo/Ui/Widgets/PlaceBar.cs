using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Widgets;

/// <summary>A place in the bar below every menu: plain lilac, or raised and white if the player is there. May have a padlock.</summary>
public sealed class NavigationPlace(CombinedText name, Sprite sign) : Widget, IActivatable, ILockable
{
    /// <summary>The width of a place when the bar has few of them.</summary>
    public const float Widest = 216;

    private readonly Picture _sign = new(sign);
    private readonly Stagenode _quiet = new("Quiet"), _raised = new("Raised");
    private readonly LockDisplay _lock = new();
    private bool _isHere, _isLocked;

    public CombinedText Name => name;

    /// <summary>The number of new things in that place.</summary>
    public Badge Badge { get; } = new();

    public Discoverable News { get; } = new();

    public override Vector2 PreferredSize => new(Widest, 1920 - Grid.Bar);

    public void Activate(bool isActive)
    {
        _isHere = isActive;
        Refresh();
    }

    public void Lock(bool locked)
    {
        _isLocked = locked;
        Refresh();
    }

    protected override void Build()
    {
        _quiet.Add(new Stagenode("Sign", Rect.Around(0, 28, 80, 80)) { _sign });
        _quiet.Add(BuildName(-36, 12, Typography.Caption));
        _quiet.Add(_lock.In(Rect.Around(40, 4, 44, 44)));
        _raised.Add(new ClipPlayer(Motions.Rise) { PlaysOnEnable = true });
        _raised.Add(Across("Tab", 32, 192, 4, new Picture(SlabArt.Slab(ColorScheme.Lilac, 48, 12))));
        _raised.Add(new Stagenode("Sign", Rect.Around(0, 56, 104, 104)) { new Picture(sign) });
        _raised.Add(BuildName(-24, 20, ColorScheme.Lilac.TextStyle(Typography.Tag)));
        Refresh();
        Node.Add(_quiet.Fill());
        Node.Add(_raised.Fill());
        Node.Add(News.On(Badge.In(Rect.Around(56, 64, 56, 56))));
    }

    private Stagenode BuildName(float y, float margin, TextStyle style) =>
        Across("Name", y, 40, margin, new Label(name, style with { LetterSpacing = 0 }) { Fit = TextFit.Shrink });

    /// <summary>Returns a node that stretches with the place, so that it doesn't overlap the neighbours.</summary>
    private static Stagenode Across(string part, float y, float height, float margin, Stagelet thing)
    {
        var node = new Stagenode(part, Rect.Around(0, y, -2 * margin, height)) { thing };
        node.AnchorMin = new(0, .5f);
        node.AnchorMax = new(1, .5f);
        return node;
    }

    private void Refresh()
    {
        _quiet.Active = !_isHere;
        _raised.Active = _isHere;
        _lock.SetLocked(_isLocked);
        _sign.Color = Typography.Soft with { A = _isLocked ? .5f : 1 };
    }
}

/// <summary>The bar below every menu. Its places are centred.</summary>
public sealed class PlaceBar(params IReadOnlyList<Stagenode> places) : Widget
{
    private const float Margin = 24;

    public override Vector2 PreferredSize => new(1080, 1920 - Grid.Bar);

    /// <summary>Returns a bar with all places and the player at one of them.</summary>
    public static Stagenode ShowAll(CombinedText here)
    {
        NavigationPlace[] places =
        [
            new(Phrases.PlaceShop, MenuIcons.Shop),
            new(Phrases.PlaceStyle, MenuIcons.Style),
            new(Phrases.PlaceMap, MenuIcons.Map),
            new(Phrases.PlaceBoosts, MenuIcons.Bolt),
            new(Phrases.PlaceDuel, MenuIcons.Duel),
            new(Phrases.PlaceFriends, MenuIcons.Friends),
        ];
        foreach (var place in places) place.Activate(place.Name.Equals(here));
        return new PlaceBar([.. places]).AtFoot();
    }

    /// <summary>Returns the bar at its place on the canvas.</summary>
    public Stagenode AtFoot() => At(0, Grid.Bar);

    /// <summary>Spaces the places evenly after some have been shown or hidden.</summary>
    public void Arrange()
    {
        var shown = places.Count(static place => place.Active);
        var step = Math.Min(NavigationPlace.Widest, (PreferredSize.X - Margin) / Math.Max(1, shown));
        var x = (1 - shown) * step / 2;
        foreach (var place in places.Where(static place => place.Active))
        {
            place.Size = place.Size with { X = step };
            place.Position = new(x, 0);
            x += step;
        }
    }

    protected override void Build()
    {
        Node.Add(new Stagenode("Slab") { new FillsWindow { Height = 88 }, new Picture(SlabArt.Slab(ColorScheme.Frame, 48, 0)) { CatchesInput = true } });
        Node.Add(places);
        Node.Add(new RtlLayout());
        Arrange();
    }
}
