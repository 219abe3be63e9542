/*
 * Divides a groove into equally wide tabs and moves one pill between them. A tap runs Choose,
 * which plays the noise, sets OpenTab and then invokes Changed; setting OpenTab from code moves
 * the pill without invoking Changed. Show, called at the end of Build and when OpenTab changes,
 * places the pill and restyles the labels.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>Tabs for several pages. A pill slides in a groove to the open one.</summary>
public sealed class TabRow(params IReadOnlyList<CombinedText> names) : Widget
{
    private const float Edge = 8;

    private readonly Noise _noise = new(UiSounds.Tab, Noise.SlightVariation);
    private readonly SlideAnimation _slideAnimation = new();
    private readonly Stagenode _pill = new("Open");
    private readonly Label[] _labels = [.. names.Select(static name => new Label(name, Typography.Plain) { Fit = TextFit.Shrink, MinScale = .4f })];
    private readonly Stagenode[] _tabs = new Stagenode[names.Count];
    private readonly Discoverable[] _news = [.. names.Select(static _ => new Discoverable())];

    /// <summary>Called when the player opens another page.</summary>
    public Action<int>? Changed { get; set; }

    /// <summary>The index of the open page.</summary>
    public int OpenTab
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            // Without a node there is no size to place the pill by; the index is only stored, and
            // Build shows it later.
            if (IsOnNode) Show(atOnce: false);
        }
    }

    public override Vector2 PreferredSize => new(Grid.Width, 104);

    /// <summary>Returns the node of a tab, or null until the row is on the stage.</summary>
    public Stagenode? GetTab(int tab) => _tabs[tab];

    private float TabWidth => (Node.Size.X - 2 * Edge) / names.Count;

    /// <summary>Returns the marker that shows whether there is something new on a page.</summary>
    public Discoverable NewsOf(int tab) => _news[tab];

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Groove));
        _pill.Size = new(TabWidth, Node.Size.Y - 2 * Edge);
        _pill.Add(new Picture(SlabArt.Slab(ColorScheme.Lilac, SlabArt.Pill, depth: 6)));
        _pill.Add(_slideAnimation);
        Node.Add(_pill);
        for (var i = 0; i < names.Count; i++)
        {
            _tabs[i] = BuildTab(i);
            Node.Add(_tabs[i]);
        }
        Node.Add(new RtlLayout());
        Show(atOnce: true);
    }

    private Stagenode BuildTab(int index) => new(names[index].ToEnglish(), Rect.Around(GetTabX(index), 0, TabWidth, Node.Size.Y))
    {
        new Button(() => Choose(index)) { Springs = false },
        new HasOwnSound(),
        new Stagenode("Name") { _labels[index] }.Fill(16),
        _news[index].On(new Badge().In(Rect.Around(TabWidth / 2 - 22, Node.Size.Y / 2 - 4, 44, 44))),
        new RtlLayout(),
    };

    /// <summary>
    /// Gives a tab's centre relative to the row's centre. In a row 616 wide with three tabs,
    /// TabWidth is (616 - 16) / 3 = 200, so the centres are at 8 + 100 - 308 = -200, 0 and 200.
    /// </summary>
    private float GetTabX(int index) => Edge + (index + .5f) * TabWidth - Node.Size.X / 2;

    private void Choose(int index)
    {
        _noise.Play();
        // Tapping the open tab still makes the noise but doesn't invoke Changed.
        if (index == OpenTab) return;
        OpenTab = index;
        Changed?.Invoke(index);
    }

    private void Show(bool atOnce)
    {
        _slideAnimation.To(GetTabX(OpenTab), atOnce);
        // Every label is styled again, because the one that was open before must lose its
        // highlight.
        for (var i = 0; i < _labels.Length; i++)
            _labels[i].Style = i == OpenTab
                ? ColorScheme.Lilac.TextStyle(FontSize.Line)
                : Typography.Plain with { Color = Typography.Soft, LetterSpacing = .02f };
    }
}
