using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Further ways to find and open pages.</summary>
internal static class BookExtensions
{
    extension(Book book)
    {
        /// <summary>Returns all books below this one.</summary>
        public List<Book> GetBooks() => [.. book.Node.AllBelow<Book>(onlyActive: false).Where(other => other != book)];

        /// <summary>Returns the books below this one that count as screens, so not <see cref="MicroBook"/> and <see cref="MicroPopupBook"/>.</summary>
        public List<Book> GetScreenBooks() => book.GetBooks().FindAll(static inner => inner is not (MicroBook or MicroPopupBook));

        /// <summary>Returns the page that contains this book.</summary>
        public Page? GetParentPage() => book.GetComponentInParents<Page>();

        /// <summary>Opens the pages that contain this book, so that it becomes visible.</summary>
        public void Show()
        {
            if (book.Node.IsSwitchedOn()) return;
            foreach (var page in book.GetComponentsInParents<Page>()) page.GetBook()?.SwitchOnOnly(page);
        }

        /// <summary>Goes to the default page, if there is one.</summary>
        public void GoToDefault()
        {
            if (book.DefaultPage != null) book.GoToPage(book.DefaultPage);
        }

        public Callback GoToDefaultAndWait() => book.DefaultPage == null ? Callback.Null : book.GoToPageAndWait(book.DefaultPage);

        /// <summary>Opens the default page without an animation, if there is one.</summary>
        public void SetDefaultOnShow()
        {
            if (book.DefaultPage != null) book.SetPageOnShow(book.DefaultPage);
        }

        /// <summary>Goes to the first page that has a component of this type.</summary>
        public void GoToPageWith<T>() where T : class => book.GoToPage(book.FindPageWith<T>());

        public Callback GoToPageWithAndWait<T>() where T : class => book.GoToPageAndWait(book.FindPageWith<T>());

        private Page FindPageWith<T>() where T : class =>
            book.GetPages().FirstOrDefault(static page => page.Node.Get<T>() != null)
            ?? throw new InvalidOperationException("No page with specified component");
    }
}
