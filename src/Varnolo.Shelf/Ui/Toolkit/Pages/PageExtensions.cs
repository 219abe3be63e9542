using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Further ways to open a page, above all together with the pages that contain it.</summary>
internal static class PageExtensions
{
    extension(Page page)
    {
        /// <summary>Opens this page in its book.</summary>
        /// <param name="reverse">Whether to play the transition backward.</param>
        public void GoTo(bool reverse) => page.GetBook()?.GoToPage(page, reverse);

        /// <summary>Returns the book to its default page.</summary>
        public Callback Hide() => page.GetBook()?.GoToDefaultAndWait() ?? Callback.Null;

        /// <summary>Returns the book to its default page without an animation.</summary>
        public void SetDefault() => page.GetBook()?.SetDefaultOnShow();

        /// <summary>Opens this page and all pages that contain it. Only the outermost and the innermost book are animated, one after the other.</summary>
        /// <param name="skipFirstTransition">Whether only the outermost book is animated. This page is then already open when it appears.</param>
        public void Show(bool skipFirstTransition = false) =>
            OpenIn(FindBooksAbove(page), page, skipFirstTransition ? book => book.SetPageOnShow(page) : null);

        /// <summary>
        /// Opens this page like <see cref="Show"/>, but leaves the outermost book that already shows the right page as it is, and those that contain it. If
        /// only this page's own book shows the right page, the others are still opened. If this page's own transition is skipped, its book still returns to
        /// the default page as usual.
        /// </summary>
        public void NewShow(bool skipFirstTransition = false)
        {
            var books = FindBooksAbove(page);
            var pages = page.Node.GetComponentsInParents<Page>();
            var outermostOpenIndex = books.FindLastIndex(book => pages.Contains(book.CurrentPage));
            // The books are in order from the inside out, so this keeps those inside the open one.
            if (outermostOpenIndex > 0) books = books[..outermostOpenIndex];
            OpenIn(books, page, skipFirstTransition ? book => book.OpenPage(page) : null);
        }
    }

    /// <summary>Returns all books that contain a page, from the inside out. A book on the page's own node contains other pages.</summary>
    private static List<Book> FindBooksAbove(Page page) => page.Node.Parent?.GetComponentsInParents<Book>() ?? [];

    /// <summary>Opens a page in the innermost of the books, and the pages that contain it in the others.</summary>
    /// <param name="openAtOnce">Opens the page in the innermost book without an animation. If null, that book is animated, too.</param>
    private static void OpenIn(List<Book> books, Page page, Action<Book>? openAtOnce)
    {
        if (books.Count == 0) return;
        var innermost = books[0];
        if (books.Count == 1)
        {
            if (!page.IsShowing()) innermost.GoToPage(page);
            return;
        }

        foreach (var book in books.Skip(1).SkipLast(1))
        {
            var pageBetween = FindPageIn(book, page);
            if (!pageBetween.IsShowing()) book.SetPageOnShow(pageBetween);
        }

        var outermost = books[^1];
        var outermostPage = FindPageIn(outermost, page);
        if (openAtOnce != null)
        {
            openAtOnce(innermost);
            outermost.GoToPage(outermostPage);
        }
        else if (outermostPage.IsShowing()) innermost.GoToPage(page);
        else outermost.GoToPageAndWait(outermostPage).Then(() => innermost.GoToPage(page));
    }

    /// <summary>Returns the page of a book that contains another page, or that page itself.</summary>
    private static Page FindPageIn(Book book, Page page) => page.Node.GetComponentsInParents<Page>(book.Node)[^1];
}
