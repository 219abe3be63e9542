namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Members of <see cref="Book"/> that the game doesn't use.</summary>
internal static partial class BookExtensions
{
    extension(Book book)
    {
        /// <summary>Opens the default page without an animation, if there is one.</summary>
        public void SetDefaultOnShow()
        {
            if (book.DefaultPage != null) book.SetPageOnShow(book.DefaultPage);
        }
    }
}
