using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Announcements;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Something short to say, and the banner that says it.</summary>
/// <param name="Points">What the player earns by it.</param>
internal readonly record struct Announcement(AnnouncementView Display, Action Show, int Points = 0);

/// <summary>Lets the banners of the older board follow one another: each waits until the one before has gone.</summary>
internal sealed class AnnouncerHUDManager : Stagelet
{
    private readonly Queue<Announcement> _waiting = new();
    private readonly AnnouncementView[] _banners =
    [
        .. BannerMolds.Build(),
        BannerMolds.BuildBanner(AnnouncementType.ExtraMove, Phrases.BoardExtraMove, BannerArt.Round),
    ];
    private AnnouncementView? _current;

    /// <summary>Told when a banner comes up, not when it begins to wait.</summary>
    public event Action<Announcement>? OnAnnounce;

    /// <summary>A lesson speaks where praise hangs otherwise.</summary>
    public Func<bool> HasActiveTutorial { get; set; } = static () => false;

    /// <summary>Play waits for what must be read: a new round, who begins it, and why the last one is over.</summary>
    public bool MustBeRead => IsLong(_current) || _waiting.Any(static announcement => IsLong(announcement.Display));

    public Stagenode Build() => new("Banners") { this, _banners.Select(static banner => banner.Node) };

    public void Announce(Announcement announcement) => _waiting.Enqueue(announcement);

    /// <summary>Praise, or what else is said in two words.</summary>
    public void Say(CombinedText words, int points = 0)
    {
        var banner = Find<AnnouncementView>(AnnouncementType.ExtraMove);
        Announce(new(banner, () =>
        {
            banner.Node.AnchoredPosition = new(0, HasActiveTutorial() ? banner.Heights!.Value.Opponent : banner.Heights!.Value.Player);
            banner.Say(words);
        }, points));
    }

    /// <param name="isOpponents">Who has earned it.</param>
    public void Tell(AnnouncementType type, bool isOpponents = false)
    {
        var banner = Find<AnnouncementView>(type);
        Announce(new(banner, () =>
        {
            banner.SetOwner(isOpponents);
            banner.Show();
        }));
    }

    /// <param name="round">From 0.</param>
    public void TellRound(int round, string opponent, int playerWins, int opponentWins)
    {
        var banner = Find<RoundAnnouncementView>(AnnouncementType.Round);
        Announce(new(banner, () => banner.Tell(round, opponent, playerWins, opponentWins)));
    }

    public void TellBeginner(CombinedText name)
    {
        var banner = Find<AnnouncementView>(AnnouncementType.Beginner);
        Announce(new(banner, () => banner.Say(Phrases.BoardBegins(name).ToUpper())));
    }

    public void TellEmptySide(bool isOwn, int playerScore, int opponentScore)
    {
        var banner = Find<EmptySideAnnouncementView>(AnnouncementType.EmptySide);
        Announce(new(banner, () => banner.Explain(isOwn, playerScore, opponentScore)));
    }

    /// <summary>Nothing of it belongs to the next game.</summary>
    public void Clear()
    {
        _waiting.Clear();
        _current = null;
        foreach (var banner in _banners) banner.Hide();
    }

    protected override void Update()
    {
        if (_current is { IsComplete: false }) return;
        _current = null;
        if (!_waiting.TryDequeue(out var next)) return;
        _current = next.Display;
        next.Show();
        OnAnnounce?.Invoke(next);
    }

    private static bool IsLong(AnnouncementView? banner) =>
        banner?.AnnouncementType is AnnouncementType.Round or AnnouncementType.Beginner or AnnouncementType.EmptySide;

    private T Find<T>(AnnouncementType type) where T : AnnouncementView => (T)Array.Find(_banners, banner => banner.AnnouncementType == type)!;
}
