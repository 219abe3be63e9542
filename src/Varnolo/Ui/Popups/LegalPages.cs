/*
 * Shows long texts in a scrolling view, one at a time. Show is the way in: it opens a dialog with
 * a row of tabs above the widget and connects the tabs to Open, which swaps the text. The tabs,
 * the names and the files share one index, so their orders must agree.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Languages;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>The privacy policy and the terms, each on its own page and in the player's language.</summary>
internal sealed class LegalPages : Widget
{
    private const float Edge = 16;

    private static readonly Vector2 Size = new(PopupFrame.ContentWidth, 1140), WideSize = new(1360, 960);

    /// <summary>The files with the texts, in the order of <see cref="Names"/>.</summary>
    private static readonly string[] Files = ["Legal/Privacy", "Legal/Terms"];

    private readonly Label _content = new(Typography.Text) { Fit = TextFit.Wrap, Align = TextAlign.Left };
    private readonly ScrollView _view;

    private LegalPages(int page)
    {
        // The padding leaves out the edge by which Build insets the view. Both together keep the
        // text 1.5 gaps from the border.
        _view = new()
        {
            Content = new("Text")
            {
                new VerticalGroup { Padding = new(1.5f * Grid.Gap - Edge), Stretches = true }, new Stagenode("Words") { _content },
            },
        };
        (_view.Content.AnchorMin, _view.Content.AnchorMax) = (new(0, 1), new(1, 1));
        Open(page);
    }

    public static IReadOnlyList<CombinedText> Names { get; } = [Phrases.TermsPrivacy, Phrases.TermsTerms];

    public override Vector2 PreferredSize => Stage.Current.View.Visible.IsWide ? WideSize : Size;

    /// <param name="page">The index of the text to open first. See <see cref="Names"/>.</param>
    public static void Show(int page = 0) => Dialog.Ask(escape: true, close =>
    {
        var pages = new LegalPages(page);
        // The tabs and the pages start from the same index, since setting up the tabs is not
        // relied on to open the text.
        var tabs = new TabRow(Names) { OpenTab = page, Changed = pages.Open };
        return new PopupFrame(Phrases.TermsTitle)
        {
            Body = [tabs.In(Rect.Around(0, 0, PopupFrame.ContentWidth, 104)), pages.In(default)],
            Close = () => close(true),
        };
    });

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Socket));
        Node.Add(new Stagenode("View") { new Mask { Corner = 24 }, _view, new ScrollKeys(_view), _view.Content }.Fill(Edge));
    }

    private void Open(int page)
    {
        _content.Phrase = new LegalText(Files[page]);
        // A newly opened text begins at its top instead of at the last one's scroll position. The
        // constructor also calls this method, before the widget is on a node, and then the
        // position is left alone.
        if (IsOnNode) _view.NormalizedPosition = new(0, 1);
    }
}
