using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// A popup: a book with an empty page and one with the content. Turning from the empty page to the other opens the popup, and turning back closes it. The popup
/// may have a backdrop, or "backcast", that darkens what is behind it. Popups can share a backdrop, which stays as long as any of them is open.
/// </summary>
public class PopupBook : Book
{
    /// <summary>A component on the popup's node that decides what a tap on the backdrop does.</summary>
    public interface BackcastHideReceiver { void OnBackcastHide(); }

    private const string NothingPageName = "Nothing";

    /// <summary>The open popups of each backdrop. The key is the backdrop's animation.</summary>
    private static readonly MultiDictionary<Animatable, PopupBook> OpenPopups = new();

    /// <summary>The page to open when the current transition has ended, because a book can't start another one before that.</summary>
    private Page? _nextPage;

    /// <summary>The backdrop, given by the animation that shows it. The first button on the animation's node or below it closes the popup.</summary>
    public Animatable? BackCast { get; init; }

    public void Popup()
    {
        if (!Node.IsSwitchedOn())
        {
            Log.Warning($"[PopupBook] '{Node.Name}' is inactive and cannot open a popup");
            return;
        }
        if (GetPopupPage() is { } page) GoToWhenIdle(page);
        if (BackCast == null) return;
        if (!OpenPopups.ContainsKey(BackCast)) BackCast.PlayForward();
        OpenPopups.AddUniqueTo(BackCast, this);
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
        if (BackCast == null) return;
        BackCast.SetFirstFrame();
        if (BackCast.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked += OnBackdropTapped;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (BackCast != null && OpenPopups.ContainsPair(BackCast, this)) ReleaseBackdrop();
    }

    protected override void OnDestroy()
    {
        if (BackCast?.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked -= OnBackdropTapped;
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

    /// <summary>Hides the backdrop, unless another popup still needs it.</summary>
    private void ReleaseBackdrop()
    {
        if (BackCast == null) return;
        OpenPopups.RemoveFrom(BackCast, this);
        if (OpenPopups.ContainsKey(BackCast) || BackCast.IsDestroyed) return;
        if (BackCast.Node.ActiveInTree) BackCast.PlayReverse();
        else BackCast.SetFirstFrame();
    }

    private void OnBackdropTapped()
    {
        // The tap is meant for the open popups that share the backdrop.
        if (!OpenPopups.ContainsPair(BackCast!, this)) return;
        if (Node.Get<BackcastHideReceiver>() is { } receiver) receiver.OnBackcastHide();
        else Hide();
    }
}
