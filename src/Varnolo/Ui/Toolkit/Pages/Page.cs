using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A screen, or part of one. Its <see cref="Book"/> shows one page at a time.</summary>
public sealed partial class Page : GComponent
{
    private Callback? _callback;
    private Book? _book;

    /// <summary>How long the book waits before it leaves this page, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>The book that contains this page, or null. It stays the same while a transition moves the page to another node.</summary>
    public Book? Book { get => _book ?? Node.Parent?.Get<Book>(); internal set => _book = value; }

    /// <summary>Returns <see cref="Book"/>, and adds this page to it if that hasn't happened yet. Logs an error if there is no book.</summary>
    public Book? GetBook()
    {
        if (_book != null) return _book;
        if (Book is { } book) book.AddIfMissing(this);
        else Log.Error($"Object {CoreU.GetScenePath(Node)} does not have a Book component");
        return _book;
    }

    /// <summary>Whether this is the current page of its book. During a move, that is the page that is being opened.</summary>
    public bool IsShowing() => Book is { } book ? book.IsAt(this) : Node.ActiveInTree;

    /// <summary>Opens this page with an animation. Refused while the book is moving or switched off.</summary>
    public Callback GoTo()
    {
        if (GetIdleBook() is { } book) return book.GoToPageAndWait(this);
        Log.Warning("Unable to switch to page, book in transition");
        return Callback.Null;
    }

    /// <summary>Opens this page, without an animation if the book is switched off. Refused while the book is moving.</summary>
    public Callback VisibleGoTo()
    {
        if (GetIdleBook() is not { } book)
        {
            Log.Error("Unable to switch to page, book in transition");
            return Callback.Null;
        }
        if (book.Node.IsSwitchedOn()) return book.GoToPageAndWait(this);
        Set();
        return Callback.Instant;
    }

    /// <summary>Opens this page without an animation, even while the book is moving.</summary>
    public void Set() => GetBook()?.SetPageOnShow(this);

    /// <summary>Returns a callback for when the book has left this page. It replaces the previous one.</summary>
    internal Callback RenewCallback()
    {
        ReleaseCaller();
        var callback = new Callback();
        _callback = callback;
        return callback;
    }

    /// <summary>Releases the caller that is waiting for a move that won't finish.</summary>
    internal void ReleaseCaller()
    {
        var callback = _callback;
        _callback = null;
        callback?.Settle();
    }

    /// <summary>Notifies the caller that has waited until the book has left this page.</summary>
    internal void NotifyCaller()
    {
        // Clear the callback first, because it may start the next move.
        var callback = _callback;
        _callback = null;
        callback?.Call();
    }

    /// <summary>Returns the book, or null if it is moving and refuses other moves.</summary>
    private Book? GetIdleBook() => GetBook() is { InTransition: false } book ? book : null;
}
