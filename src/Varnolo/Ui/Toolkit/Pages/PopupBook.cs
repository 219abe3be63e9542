using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// A popup: a book with an empty page and one with the content. It may have a backdrop that darkens
/// what is behind it. Popups can share a backdrop, which stays as long as any of them is open.
/// </summary>
public class PopupBook : Book
{
    /// <summary>A component on the popup's node that decides what a tap on the backdrop does.</summary>
    public interface BackcastHideReceiver { void OnBackcastHide(); }

    private const string NothingPageName = "Nothing";

    private static readonly MultiDictionary<Animatable, PopupBook> BackCastLookup = new();

    private Page? _nextPage;

    /// <summary>The animation of the backdrop, reversed to hide it. The first button on its node or below it closes the popup.</summary>
    public Animatable? BackCast { get; init; }

    public void Popup()
    {
        if (!Node.IsSwitchedOn())
        {
            Log.Warning($"[PopupBook] '{Node.Name}' is inactive and cannot open a popup");
            return;
        }
        if (GetPopupPage() is { } page) UniversalGoTo(page);
        if (BackCast == null) return;
        if (!BackCastLookup.ContainsKey(BackCast)) BackCast.PlayForward();
        BackCastLookup.AddUniqueTo(BackCast, this);
    }

    public void Hide()
    {
        UniversalGoTo(GetNothingPage());
        ReleaseBackCast();
    }

    public Page? GetPopupPage() => FindPages().FirstOrDefault(static page => page.Node.Name != NothingPageName);

    /// <summary>Returns the empty page, which is shown while the popup is closed.</summary>
    public Page GetNothingPage() => FindPages().First(static page => page.Node.Name == NothingPageName);

    public bool IsShowingPopup() => GetPopupPage()?.IsShowing() == true;

    protected override void Awake()
    {
        DefaultPage = GetNothingPage();
        base.Awake();
        if (BackCast == null) return;
        BackCast.SetFirstFrame();
        if (BackCast.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked += BackCastHide;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (BackCast != null && BackCastLookup.ContainsPair(BackCast, this)) ReleaseBackCast();
    }

    protected override void OnDestroy()
    {
        if (BackCast?.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked -= BackCastHide;
    }

    private protected override void CollectPages()
    {
        if (Node.Find(NothingPageName) == null) MakeNothingPage();
        base.CollectPages();
        foreach (var page in FindPages())
        {
            if (page.PostAsymmetricTransition) continue;
            // By default, leaving the empty page opens the popup, and leaving any other page closes it.
            var isClosing = page.Node.Name != NothingPageName;
            page.PostTransition ??= new PageTransition(Transitions.Popup, Reverse: isClosing);
        }
    }

    private protected override void OnMoved(bool hasArrived)
    {
        var next = _nextPage;
        _nextPage = null;
        if (hasArrived && next != null) UniversalGoTo(next);
    }

    private void MakeNothingPage()
    {
        var nothing = new Stagenode(NothingPageName) { new Page() }.Fill();
        Node.Add(nothing);
        nothing.SiblingIndex = 0;
    }

    /// <summary>Opens a page. If a move is in progress or about to begin, waits until it is over.</summary>
    private void UniversalGoTo(Page page)
    {
        if (IsMoving) _nextPage = page;
        else page.GoTo();
    }

    private void ReleaseBackCast()
    {
        if (BackCast == null) return;
        BackCastLookup.RemoveFrom(BackCast, this);
        if (BackCastLookup.ContainsKey(BackCast) || BackCast.IsDestroyed) return;
        if (BackCast.Node.ActiveInTree) BackCast.PlayReverse();
        else BackCast.SetFirstFrame();
    }

    // The backdrop may be shared, so only popups that are open react.
    private void BackCastHide()
    {
        if (!BackCastLookup.ContainsPair(BackCast!, this)) return;
        if (Node.Get<BackcastHideReceiver>() is { } receiver) receiver.OnBackcastHide();
        else Hide();
    }
}

/// <summary>A small popup within a screen, which doesn't count as a screen of its own.</summary>
internal sealed class MicroPopupBook : PopupBook;
