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

        public void GoTo(Page newPage, bool reverse, float delay) => page.GetBook()?.GoLater(page, newPage, reverse, delay);

        /// <summary>Leaves this page immediately, unless the book is already moving.</summary>
        public void GoTo(Page newPage, bool reverse) => page.GetBook()?.Go(page, newPage, reverse);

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

        public void Deactivate() => page.Node.Active = false;

        /// <summary>Calls <see cref="Page.OnPageShown"/>.</summary>
        public void PageShown() => page.OnPageShown.Raise(nameof(Page));

        public void TriggerPageBeginStartListeners() => page.ReportOpening();

        public void TriggerPageBeginFinishListeners() => page.ReportOpened();

        public void TriggerPageEndStartListeners() => page.ReportLeaving();

        public void TriggerPageEndFinishListeners() => page.ReportLeft();
    }
}

internal static class TransitionExtensions
{
    extension(Transition transition)
    {
        /// <summary>The page that is being opened. It is the book's current page as soon as the move begins.</summary>
        public Page? CurrentPage => transition.OpenedPage;

        /// <summary>The page that is being left, in spite of this name.</summary>
        public Page? TargetPage => transition.LeftPage;

        public void SetReverse(bool reverse) => transition.IsReversed = reverse;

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

internal static class TransitionStagemoldExtensions
{
    extension(TransitionStagemold template)
    {
        public Stagenode CurrentPanelHost => template.StartHost;

        public Stagenode TargetPanelHost => template.EndHost;
    }
}
