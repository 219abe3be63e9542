using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// The listeners for page changes. In these names, a page begins when the book opens it and ends when the book leaves it. Both take as long as the
/// transition, which starts and finishes.
/// </summary>
public sealed partial class Page
{
    public interface PageBeginListener
    {
        /// <summary>Called when the book starts to open the page.</summary>
        void OnPageBeginStart(Page page);

        /// <summary>Called when the book has opened the page.</summary>
        void OnPageBeginFinish(Page page);
    }

    public interface PageEndListener
    {
        /// <summary>Called when the book starts to leave the page.</summary>
        void OnPageEndStart(Page page);

        /// <summary>Called when the book has left the page.</summary>
        void OnPageEndFinish(Page page);
    }

    private readonly ListenerList<PageBeginListener> _beginListeners = new(nameof(Page));
    private readonly ListenerList<PageEndListener> _endListeners = new(nameof(Page));

    /// <summary>Called when a transition of this page starts: to leave it or, if it has an in transition of its own, to open it.</summary>
    public Action? OnPageChanged { get; set; }

    /// <summary>Called when a transition ends with this page. That is the opened page or, if the transition played backward, the one that was left.</summary>
    public Action? OnPageShown { get; set; }

    public void AddPageBeginListener(PageBeginListener listener) => _beginListeners.AddOnce(listener);

    public void RemovePageBeginListener(PageBeginListener listener) => _beginListeners.Remove(listener);

    public void AddPageEndListener(PageEndListener listener) => _endListeners.AddOnce(listener);

    public void RemovePageEndListener(PageEndListener listener) => _endListeners.Remove(listener);

    internal void ReportOpening() => _beginListeners.Notify(this, static (listener, page) => listener.OnPageBeginStart(page));

    internal void ReportOpened() => _beginListeners.Notify(this, static (listener, page) => listener.OnPageBeginFinish(page));

    internal void ReportLeaving() => _endListeners.Notify(this, static (listener, page) => listener.OnPageEndStart(page));

    internal void ReportLeft() => _endListeners.Notify(this, static (listener, page) => listener.OnPageEndFinish(page));
}
