using System.Collections;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Turns the pages of a book one after another while it is enabled.</summary>
internal sealed class FlipBook : Stagelet
{
    public required float TimePerPage { get; set; }

    /// <summary>The book, or null for the one on the same node.</summary>
    public Book? Book { get; init; }

    protected override void OnEnable()
    {
        StopRoutines();
        StartRoutine(Flip());
    }

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Flip()
    {
        while (true)
        {
            yield return Wait.Seconds(TimePerPage);
            var book = Book ?? Node.Get<Book>()!;
            var next = book.GetPages().ToList().GetElementAfter(book.CurrentPage, cycle: true);
            if (next != book.CurrentPage) book.CurrentPage.GoTo(next);
        }
    }
}
