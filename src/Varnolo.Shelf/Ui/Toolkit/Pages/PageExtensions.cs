using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Further ways to open a page, above all together with the pages that contain it.</summary>
internal static class PageExtensions
{
    extension(Page page)
    {
        /// <summary>Whether the old page and the new one have separate transitions when this page is opened.</summary>
        public bool PreAsymmetricTransition => page.PreInTransition != null;

        public bool IsBookInTransition() => page.Book is { InTransition: true };

        /// <summary>Opens this page in its book.</summary>
        /// <param name="reverse">Whether to play the transition backward.</param>
        public void GoTo(bool reverse) => page.GetBook()?.GoToPage(page, reverse);

        /// <summary>Returns the book to its default page.</summary>
        public Callback Hide() => page.GetBook()?.GoToDefaultAndWait() ?? Callback.Null;

        /// <summary>Returns the book to its default page without an animation.</summary>
        public void SetDefault() => page.GetBook()?.SetDefaultOnShow();

        /// <summary>Opens this page and all pages that contain it. Only the outermost and the innermost book are animated, one after the other.</summary>
        /// <param name="skipFirstTransition">Whether only the outermost book is animated. This page is then already open when it appears.</param>
        public void Show(bool skipFirstTransition = false)
        {
            var books = FindBooksAbove(page);
            OpenPagesBetween(page, books);
            // Keeps the book from returning to its default page the next time.
            if (skipFirstTransition && books.Count > 1) books[0].SetPageOnShow(page);
            OpenAnimated(page, books, skipFirstTransition);
        }

        /// <summary>Opens this page like <see cref="Show"/>, but starts inside the outermost book that already shows the right page.</summary>
        public void NewShow(bool skipFirstTransition = false)
        {
            var books = FindBooksAbove(page);
            var pages = page.Node.GetComponentsInParents<Page>();
            var outermostOpenIndex = books.FindLastIndex(book => pages.Contains(book.CurrentPage));
            // The books are in order from the inside out, so this keeps those inside the open one.
            if (outermostOpenIndex > 0) books = books[..outermostOpenIndex];
            OpenPagesBetween(page, books);
            // Unlike in Show, the book returns to its default page as usual.
            if (skipFirstTransition && books.Count > 1) books[0].OpenPage(page);
            OpenAnimated(page, books, skipFirstTransition);
        }
    }

    /// <summary>Returns all books that contain a page, from the inside out. A book on the page's own node contains other pages.</summary>
    private static List<Book> FindBooksAbove(Page page) => page.Node.Parent?.GetComponentsInParents<Book>() ?? [];

    /// <summary>Opens the pages in the books between the innermost and the outermost one, without an animation.</summary>
    private static void OpenPagesBetween(Page page, List<Book> books)
    {
        foreach (var book in books.Skip(1).SkipLast(1))
        {
            var pageBetween = FindPageIn(book, page);
            if (!pageBetween.IsShowing()) book.SetPageOnShow(pageBetween);
        }
    }

    /// <summary>Opens the page in the outermost book, and then in the innermost one.</summary>
    /// <param name="isPageOpen">Whether the innermost book already shows the page.</param>
    private static void OpenAnimated(Page page, List<Book> books, bool isPageOpen)
    {
        if (books.Count == 0) return;
        var innermost = books[0];
        if (books.Count == 1)
        {
            if (!page.IsShowing()) innermost.GoToPage(page);
            return;
        }

        var outermost = books[^1];
        var outermostPage = FindPageIn(outermost, page);
        if (isPageOpen) outermost.GoToPage(outermostPage);
        else if (outermostPage.IsShowing()) innermost.GoToPage(page);
        else outermost.GoToPageAndWait(outermostPage).Then(() => innermost.GoToPage(page));
    }

    /// <summary>Returns the page of a book that contains another page, or that page itself.</summary>
    private static Page FindPageIn(Book book, Page page) => page.Node.GetComponentsInParents<Page>(book.Node)[^1];
}
