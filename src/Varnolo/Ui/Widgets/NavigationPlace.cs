using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// A button in the bar below every menu, for example for the shop. It is raised while its menu is open, and may have a padlock. In wide windows, the name is beside
/// the icon instead of below it, and both are larger.
/// </summary>
public sealed class NavigationPlace(CombinedText name, Sprite icon) : Widget, IActivatable, ILockable
{
    /// <summary>The width of a button when the bar has few of them.</summary>
    public const float MaxWidth = 216, MaxWidthInWideWindows = 440;

    // The sizes in wide windows.
    private const float WideIconSize = 100, WideNameScale = 1.6f, WideGap = 12, WideBadgeY = 62, RaisedY = 20;

    private readonly Picture _icon = new(icon);
    private readonly Label _name = new(name, Typography.Caption);
    private readonly Stagenode _flat = new("Quiet"), _raised = new("Raised");
    private readonly LockDisplay _lock = new();
    private bool _isActive, _isLocked;

    public CombinedText Name => name;

    /// <summary>The number of new items in the menu that the button opens.</summary>
    public Badge Badge { get; } = new();

    public Discoverable News { get; } = new();

    public override Vector2 PreferredSize => new(MaxWidth, Canvas.Height - Grid.Bar);

    private float WideNameWidth => _name.PreferredSize.X * WideNameScale;

    /// <summary>Behind the name, but not so far that a raised button beside it would cover the badge.</summary>
    private float WideBadgeX => Math.Min((WideIconSize + WideGap + WideNameWidth) / 2 + 24, MaxWidthInWideWindows / 2 - 32);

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
        var padlock = _lock.In(Rect.Around(40, 4, 44, 44));
        // In wide windows, the name is on the other side of the icon.
        padlock.Add(new WideSpot(this, from: new(40, 4), () => new(-(WideNameWidth + WideGap) / 2 - 32, -28), scale: 1.2f));
        _flat.Add(BuildIcon(_icon, y: 28, size: 80, wideY: 0));
        _flat.Add(BuildName(_name, y: -36, margin: 12, wideY: 0));
        _flat.Add(padlock);
        _flat.Add(new RtlLayout());
        _raised.Add(new ClipPlayer(Motions.Rise) { PlaysOnEnable = true });
        _raised.Add(CreateStretched("Tab", y: 32, height: 192, margin: 4, new Picture(SlabArt.Slab(ColorScheme.Lilac, corner: 48, depth: 12))));
        _raised.Add(BuildIcon(new(icon), y: 56, size: 104, wideY: RaisedY));
        _raised.Add(BuildName(new(name, ColorScheme.Lilac.TextStyle(FontSize.Tag)), y: -24, margin: 20, wideY: RaisedY));
        _raised.Add(new RtlLayout());
        Refresh();
        Node.Add(_flat.Fill());
        Node.Add(_raised.Fill());
        var badge = Badge.In(Rect.Around(56, 64, 56, 56));
        badge.Add(new WideSpot(this, from: new(56, 64), () => new(WideBadgeX, WideBadgeY + (_isActive ? RaisedY : 0)), scale: 1));
        Node.Add(News.On(badge));
    }

    /// <param name="wideY">The height in wide windows.</param>
    private Stagenode BuildIcon(Picture picture, float y, float size, float wideY)
    {
        var node = new Stagenode("Sign", Rect.Around(0, y, size, size)) { picture };
        node.Add(new WideSpot(this, from: new(0, y), () => new(-(WideNameWidth + WideGap) / 2, wideY), WideIconSize / size));
        return node;
    }

    /// <inheritdoc cref="BuildIcon"/>
    private Stagenode BuildName(Label label, float y, float margin, float wideY)
    {
        label.Style = label.Style with { LetterSpacing = 0 };
        label.Fit = TextFit.Shrink;
        var node = CreateStretched("Name", y, height: 40, margin, label);
        node.Add(new WideSpot(this, from: new(0, y), () => new((WideIconSize + WideGap) / 2, wideY), WideNameScale));
        return node;
    }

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

    /// <summary>Moves a part of the button to its place in wide windows.</summary>
    /// <param name="find">Returns the position in the widest button. In a narrower one, the distance from the middle and the scale are smaller.</param>
    private sealed class WideSpot(NavigationPlace place, Vector2 from, Func<Vector2> find, float scale) : WideLayout
    {
        protected override WidePlace FindPlace(Rect wideWindow)
        {
            var fit = place.Node.Size.X / MaxWidthInWideWindows;
            var position = find();
            return new(from, To: position with { X = position.X * fit }, scale * fit);
        }
    }
}
