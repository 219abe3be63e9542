/*
 * Shows two ways of switching between pages: a book that steps through three pages, and a popup
 * book that opens and closes over a screen. Both entries are built at rest, and their Play taps
 * the button at the bottom. The running time after that tap decides which moment of the transition
 * is in the picture.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;
using static Varnolo.Art.Grid;
using Backdrop = Varnolo.Ui.Toolkit.Pages.Backdrop;

namespace Gallery;

/// <summary>Books and popup books as screens build them.</summary>
static class ToolkitEntries
{
    /// <summary>
    /// Taps count from the middle of the window: y = -700 is 960 + 700 = 1660 from the top, just
    /// below the upper edge of the button at 1580. Moving the button means moving the tap.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("book", "a book whose pages push each other out, in the middle of turning a page", Book, .08f) { Play = static host => host.Tap(0, -700) },
        new("popup-book", "a popup that closes with Escape or a tap outside it", PopupBook, .6f) { Play = static host => host.Tap(0, -700) },
    ];

    private static IEnumerable<Stagenode> Book()
    {
        var book = new Book();
        // The button below steps with (index + 1) % 3, so page 3 leads back to page 1. The 3 has
        // to match the number of pages made here.
        Page[] pages = [.. Enumerable.Range(0, 3).Select(static _ => new Page { PostTransition = Transitions.Slide })];
        book.DefaultPage = pages[0];
        return
        [
            ArtEntries.Backdrop(), NoiseManager.Build(),
            new Stagenode("Book")
            {
                book,
                pages.Select(static (page, index) => new Stagenode($"Page {index + 1}")
                {
                    page,
                    (Stagenode)new PopupFrame(CombinedText.Untranslated($"PAGE {index + 1}"))
                    {
                        Body = [new Paragraph(CombinedText.Untranslated("Later pages come from the right, earlier ones from the left."))],
                    },
                }.Fill()),
            }.Fill(),
            new MainButton(Phrases.ButtonNext, () => book.GoToPage(pages[(Array.IndexOf(pages, book.CurrentPage) + 1) % 3])).At(284, 1580, 512),
        ];
    }

    private static IEnumerable<Stagenode> PopupBook()
    {
        // The popup book drives this backdrop's Animatable, so the same node has to be in the
        // returned list. It stands between the screen's widgets and the popup, and so covers only
        // the former.
        var backdrop = Backdrop.Build();
        var book = new PopupBook { BackCast = backdrop.Get<Animatable>() };
        var gems = new Counter(GemArt.Gem, 1_250);
        return
        [
            ArtEntries.Backdrop(), NoiseManager.Build(),
            new Wallet(gems).At(Margin, Margin, 320),
            new MainButton(Phrases.ButtonOpen, book.Popup).At(284, 1580, 512),
            backdrop,
            new Stagenode("Popup") { book, new Stagenode("Lives") { new Page(), (Stagenode)ToyPopup.Build(gems, book.Hide) }.Fill() }.Fill(),
        ];
    }
}
