using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Announcements;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>A short message and the banner that shows it.</summary>
/// <param name="Points">The points that the player earns with it.</param>
internal readonly record struct Announcement(AnnouncementView Display, Action Show, int Points = 0);

/// <summary>Shows the older board's banners one after the other. Each waits until the previous one has gone.</summary>
internal sealed class AnnouncerHUDManager : Stagelet
{
    private readonly Queue<Announcement> _queue = new();

    /// <summary>The banner for extra moves, which also shows praise and other short texts.</summary>
    private readonly AnnouncementView _textBanner = BannerMolds.BuildBanner(AnnouncementType.ExtraMove, Phrases.BoardExtraMove, BannerArt.Round);
    private readonly AnnouncementView[] _banners;
    private AnnouncementView? _current;

    public AnnouncerHUDManager() => _banners = [.. BannerMolds.Build(), _textBanner];

    /// <summary>Raised when a banner appears, not when it's queued.</summary>
    public event Action<Announcement>? OnAnnounce;

    /// <summary>Whether a tutorial is running. Its text appears where praise is usually shown, so praise moves elsewhere.</summary>
    public Func<bool> HasActiveTutorial { get; set; } = static () => false;

    /// <summary>
    /// Whether the game must wait for a banner that players must read: who starts, a new round, or why the last one ended.
    /// </summary>
    public bool MustBeRead => IsLong(_current) || _queue.Any(static announcement => IsLong(announcement.Display));

    public Stagenode Build() => new("Banners") { this, _banners.Select(static banner => banner.Node) };

    /// <summary>Adds a banner to the queue. The methods below create the banners for each occasion.</summary>
    public void Announce(Announcement announcement) => _queue.Enqueue(announcement);

    /// <summary>Shows praise or another short text.</summary>
    public void ShowText(CombinedText text, int points = 0)
    {
        Announce(new Announcement(_textBanner, Show, points));

        void Show()
        {
            var (usualHeight, otherHeight) = _textBanner.Heights!.Value;
            var height = HasActiveTutorial() ? otherHeight : usualHeight;
            _textBanner.Node.AnchoredPosition = new(0, height);
            _textBanner.ShowText(text);
        }
    }

    /// <summary>Shows a banner that always has the same text.</summary>
    /// <param name="isOpponents">Whether the announcement is about the opponent.</param>
    public void Show(AnnouncementType type, bool isOpponents = false)
    {
        var banner = Find<AnnouncementView>(type);
        Announce(new Announcement(banner, () =>
        {
            banner.SetOwner(isOpponents);
            banner.Show();
        }));
    }

    /// <param name="round">Zero-based.</param>
    public void AnnounceRound(int round, string opponent, int playerWins, int opponentWins)
    {
        var banner = Find<RoundAnnouncementView>(AnnouncementType.Round);
        Announce(new Announcement(banner, () => banner.ShowRound(round, opponent, playerWins, opponentWins)));
    }

    public void AnnounceStartingPlayer(CombinedText name)
    {
        var banner = Find<AnnouncementView>(AnnouncementType.StartingPlayer);
        Announce(new Announcement(banner, () => banner.ShowText(Phrases.BoardBegins(name).ToUpper())));
    }

    public void AnnounceEmptySide(bool isOwn, int playerScore, int opponentScore)
    {
        var banner = Find<EmptySideAnnouncementView>(AnnouncementType.EmptySide);
        Announce(new Announcement(banner, () => banner.Explain(isOwn, playerScore, opponentScore)));
    }

    /// <summary>Removes all banners, so that none appears in the next game.</summary>
    public void Clear()
    {
        _queue.Clear();
        _current = null;
        foreach (var banner in _banners) banner.Hide();
    }

    protected override void Update()
    {
        if (_current is { IsComplete: false }) return;
        _current = null;
        if (!_queue.TryDequeue(out var next)) return;
        _current = next.Display;
        next.Show();
        OnAnnounce?.Invoke(next);
    }

    private static bool IsLong(AnnouncementView? banner) =>
        banner?.AnnouncementType is AnnouncementType.Round or AnnouncementType.StartingPlayer or AnnouncementType.EmptySide;

    private T Find<T>(AnnouncementType type) where T : AnnouncementView => (T)Array.Find(_banners, banner => banner.AnnouncementType == type)!;
}
