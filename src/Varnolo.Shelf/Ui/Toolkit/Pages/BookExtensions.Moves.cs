namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Members of <see cref="Book"/> that the game doesn't use.</summary>
internal static partial class BookExtensions
{
    extension(Book book)
    {
        public Callback GoToDefaultAndWait() => book.DefaultPage == null ? Callback.Null : book.GoToPageAndWait(book.DefaultPage);
    }
}
