/*
 * Keeps one page per connection status and activates the one that matches. Build creates the
 * pages, OnEnable registers with the MultiplayerManager and starts connecting, and later changes
 * arrive through OnMultiplayerState. OnDisable ends the registration.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online.Identity;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shows content that needs a connection to other players. If there is no connection, explains why.</summary>
internal sealed class MultiplayerPageDisplay(Stagenode connected) : Widget, MultiplayerStateListener
{
    /// <summary>
    /// Filled by Build. GetStatePage throws before that, and for a status without a page, so a new
    /// status needs an entry there.
    /// </summary>
    private readonly Dictionary<MultiplayerStatus, Stagenode> _pages = [];
    private readonly Label _offlineReason = new(Typography.Text) { Fit = TextFit.WrapAndShrink };

    public override Vector2 PreferredSize => new(1000, 700);

    public void OnMultiplayerState(MultiplayerStatus status) => GoToStatePage(status);

    public Stagenode GetStatePage(MultiplayerStatus status) => _pages[status];

    public void GoToStatePage(MultiplayerStatus status)
    {
        // The reason is looked up again on each switch, as it can change between failures. Without
        // a ConnectionManager the comparison is false, and the general explanation is used.
        _offlineReason.Phrase = ConnectionManager.Instance?.Reachable == false ? Phrases.OnlineNoNetwork : OnlineTrouble.Explain(Phrases.OnlineOffline);
        foreach (var page in _pages.Values) page.Active = page == GetStatePage(status);
    }

    protected override void Build()
    {
        _pages[MultiplayerStatus.Connected] = connected;
        _pages[MultiplayerStatus.Connecting] = new Stagenode("Connecting") { new WaitingStones() }.Fill();
        _pages[MultiplayerStatus.ConnectFailed] = BuildNote("No connection", MenuIcons.Offline, null, _offlineReason);
        _pages[MultiplayerStatus.ClientOutdated] = BuildNote(
            "Outdated", MenuIcons.Mystery, Phrases.OnlineOutdated, new(Phrases.OnlineOutdatedText, Typography.Text) { Fit = TextFit.WrapAndShrink });
        Node.Add(_pages.Values);
        GoToStatePage(MultiplayerStatus.Connected);
    }

    /// <summary>Shows the normal contents until a problem is reported.</summary>
    protected override void OnEnable()
    {
        // Without a manager, the page that Build has chosen stays.
        if (MultiplayerManager.Instance is not { } manager) return;
        // Registers before connecting, so that a status reported during Connect isn't missed.
        manager.AddMultiplayerStateListener(this);
        manager.Connect();
        // Applies a status that was reached before this display was listening. Connecting is
        // skipped, so the contents aren't swapped for waiting stones here.
        if (manager.Status != MultiplayerStatus.Connecting) GoToStatePage(manager.Status);
    }

    protected override void OnDisable()
    {
        if (MultiplayerManager.Instance is not { } manager) return;
        // Comes before CompleteConnection, so that the resulting change no longer reaches this
        // display.
        manager.RemoveMultiplayerStateListener(this);
        // A friend's game has reported that this one is outdated, which may be wrong. Show the normal content once the player has read the message.
        if (manager.Status == MultiplayerStatus.ClientOutdated) manager.CompleteConnection();
    }

    /// <summary>
    /// The caller passes the label itself, so GoToStatePage can still change its text later. With a
    /// title, whose lower edge is at 8 - 40 = -32, the text starts below it at -116 + 80 = -36.
    /// Without one, it moves up by 60 into the free space.
    /// </summary>
    private static Stagenode BuildNote(string name, Sprite sign, CombinedText? title, Label text) => new Stagenode(name)
    {
        new Stagenode("Card", Rect.Around(0, 0, 1000, 480)) { new Picture(SlabArt.Slab(ColorScheme.Frame, 64, 12)) },
        new Stagenode("Sign", Rect.Around(0, 120, 140, 140)) { new Picture(sign) { Color = Typography.Soft } },
        new Stagenode("Title", Rect.Around(0, 8, 880, 80))
        {
            new Label(title ?? CombinedText.Empty, Typography.Bold(FontSize.Line)) { Fit = TextFit.Shrink },
        },
        new Stagenode("Text", Rect.Around(0, title == null ? -56 : -116, 840, 160)) { text },
    }.Fill();
}
