using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// A popup: a book with an empty page and one with the content. Turning from the empty page to the other opens the popup, and turning back closes it.
/// </summary>
public partial class PopupBook : Book
{
    private const string NothingPageName = "Nothing";

    /// <summary>The page to open when the current transition has ended, because a book can't start another one before that.</summary>
    private Page? _nextPage;

    public void Popup()
    {
        if (!Node.IsSwitchedOn())
        {
            Log.Warning($"[PopupBook] '{Node.Name}' is inactive and cannot open a popup");
            return;
        }
        if (GetPopupPage() is { } page) GoToWhenIdle(page);
        ShowBackdrop();
    }

    public void Hide()
    {
        GoToWhenIdle(GetNothingPage());
        ReleaseBackdrop();
    }

    /// <summary>Returns the page with the popup's content.</summary>
    public Page? GetPopupPage() => GetPages().FirstOrDefault(static page => !IsEmpty(page));

    /// <summary>Returns the empty page, which is shown while the popup is closed.</summary>
    public Page GetNothingPage() => GetPages().First(IsEmpty);

    public bool IsShowingPopup() => GetPopupPage()?.IsShowing() == true;

    protected override void Awake()
    {
        DefaultPage = GetNothingPage();
        base.Awake();
        PrepareBackdrop();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (UsesBackdrop) ReleaseBackdrop();
    }

    private protected override void CollectPages()
    {
        if (Node.Find(NothingPageName) == null) MakeNothingPage();
        base.CollectPages();
        foreach (var page in GetPages())
        {
            var hasOwnTransition = page.PostTransition != null || page.PostInTransition != null;
            if (hasOwnTransition) continue;
            // Leaving the content closes the popup, with the same transition in reverse.
            var isClosing = !IsEmpty(page);
            page.PostTransition = new PageTransition(Transitions.Popup, Reverse: isClosing);
        }
    }

    protected override void LateUpdate()
    {
        base.LateUpdate();
        if (IsMoving || _nextPage is not { } nextPage) return;
        _nextPage = null;
        GoToWhenIdle(nextPage);
    }

    private protected override void CutMovesShort()
    {
        base.CutMovesShort();
        _nextPage = null;
    }

    private static bool IsEmpty(Page page) => page.Node.Name == NothingPageName;

    private void MakeNothingPage()
    {
        var nothing = new Stagenode(NothingPageName) { new Page() }.Fill();
        Node.Add(nothing);
        nothing.SiblingIndex = 0;
    }

    private void GoToWhenIdle(Page page)
    {
        if (IsMoving) _nextPage = page;
        else page.GoTo();
    }
}
