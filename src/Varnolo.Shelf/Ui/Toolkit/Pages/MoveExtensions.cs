using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

// A book runs its moves itself. With these members, other code can start a move from any page, or carry out single steps.

internal static class PageMoveExtensions
{
    extension(Page page)
    {
        /// <summary>Whether the two pages have separate transitions when the book leaves this one.</summary>
        public bool PostAsymmetricTransition => page.PostInTransition != null;

        /// <summary>Whether the two pages have separate transitions when this one is opened.</summary>
        public bool PreAsymmetricTransition => page.PreInTransition != null;

        /// <summary>Leaves this page for another one, after its <see cref="Page.Delay"/>.</summary>
        public void GoTo(Page newPage) => page.GoTo(newPage, reverse: false, page.Delay);

        public void GoTo(Page newPage, bool reverse, float delay) => page.GetBook()?.BeginMoveLater(page, newPage, reverse, delay);

        /// <summary>Leaves this page immediately, unless the book is already moving.</summary>
        public void GoTo(Page newPage, bool reverse) => page.GetBook()?.BeginMove(page, newPage, reverse);

        /// <summary>Leaves this page after its delay. The returned callback is called on arrival. Another request before the move replaces it.</summary>
        public Callback GoToAndWait(Page newPage)
        {
            var callback = page.RenewCallback();
            page.GoTo(newPage);
            return callback;
        }

        public bool IsBookInTransition() => page.Book is { InTransition: true };

        /// <summary>Makes the book refuse moves, or accept them again.</summary>
        public void SetBookInTransition(bool inTransition)
        {
            if (page.Book is not { } book) return;
            book.LatestMove ??= new Move(book, page, page, reverse: false);
            book.LatestMove.ArePagesBack = !inTransition;
        }
    }
}

internal static class TransitionExtensions
{
    extension(Transition transition)
    {
        /// <summary>Changes the direction of the clip if the book goes backward.</summary>
        public void ToggleReverse(bool reverse)
        {
            if (reverse) transition.IsReversed = !transition.IsReversed;
        }

        /// <summary>Returns the pages to their places, and lets their book move again.</summary>
        public void CleanTransition()
        {
            if (!transition.IsInTransition) return;
            transition.PutPagesBack();
            transition.OpenedPage.IfAlive()?.SetBookInTransition(false);
            transition.LeftPage.IfAlive()?.SetBookInTransition(false);
            transition.ReportShownPage();
        }
    }
}
