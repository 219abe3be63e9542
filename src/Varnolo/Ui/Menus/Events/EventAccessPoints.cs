using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>The shortcut above the map to the win streak. Shows the number of wins, or that a reward is ready.</summary>
internal sealed partial class StreakFusionAccessPoint : AccessPointBase
{
    private readonly AccessPointSign _sign;

    [Injected] private partial IStreakFusionService Streaks { get; }

    public StreakFusionAccessPoint() => _sign = new("Win streak", TreasureArt.Flame, Phrases.EventPrize, this, new AccessPointButton
    {
        PopupMenu = PopupMenu.StreakFusionMain,
        RequiresInternetConnection = true,
        ChooseEventPopup = () => Streaks.CountTapAndFindPopups().FirstOrDefault(),
    });

    /// <summary>Shows the state of the win streak, or hides the shortcut if there is none.</summary>
    public override void TryShowAccessPoint()
    {
        if (Streaks.HasOutstandingRewards()) _sign.ShowComplete();
        else if (Streaks.Active is { } streak) Show(streak.StreakGoal, streak.CurrentStreak, streak.EndDateTime);
        else _sign.Hide();
    }

    internal void Show(int goal, int current, DateTime end) => _sign.ShowRunning(Phrases.NumberOf(current, goal), end, TryShowAccessPoint);

    internal void ShowComplete() => _sign.ShowComplete();
}

/// <summary>
/// The shortcut above the map to the star tournament. Shows the stars needed to enter, then the player's position, and finally that a reward is ready.
/// </summary>
internal sealed partial class StarTournamentAccessPoint : AccessPointBase, IStarReceiver
{
    private readonly AccessPointSign _sign;
    private readonly StarTournamentRankPosition _rank = new();
    private List<Star> _awaitingStars = [];

    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial IStarTournamentSaveDataProvider SaveData { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial UIService UIService { get; }

    public StarTournamentAccessPoint()
    {
        _sign = new(
            "Star race",
            TreasureArt.Cup,
            Phrases.EventPrize,
            this,
            new AccessPointButton
            {
                PopupMenu = PopupMenu.StarTournamentLeaderboard, RequiresInternetConnection = true, ChooseEventPopup = ReportTapAndChoosePopup,
            });
        _sign.PictureNode.Add(_rank.In(Rect.Around(46, 30, 48, 48)));
    }

    public bool IsAvailable => Node.IsSwitchedOn() && SaveData.HasActiveTournament(out _);

    /// <summary>Returns the node to which the stars fly.</summary>
    public Stagenode GetTransform() => _sign.PictureNode;

    public void SetUpStars(IReadOnlyList<Star> stars) => _awaitingStars = [.. stars];

    /// <summary>Bumps the picture when a star arrives. The star has already been counted.</summary>
    public void AddStar(Star star)
    {
        if (_awaitingStars.Remove(star)) _sign.Bump();
    }

    /// <summary>Shows the state of the tournament, or hides the shortcut if there is none.</summary>
    public override void TryShowAccessPoint()
    {
        if (Tournaments.HasOutstandingRewards()) ShowComplete();
        else if (!SaveData.HasActiveTournament(out var active)) _sign.Hide();
        else if (!active.IsEntered) ShowLocked(active.PlayerStarCount, active.Config.StarsToEnter, active.EndTime);
        else ShowCurrentPlace(active);
    }

    internal void ShowComplete()
    {
        _rank.HideArrows();
        _sign.ShowComplete();
    }

    internal void ShowLocked(int stars, int requiredStars, DateTime end)
    {
        _rank.HideArrows();
        _sign.ShowRunning(Phrases.NumberOf(stars, requiredStars), end, EndTournament);
    }

    internal void ShowPlace(int position, int lastSeenPosition, DateTime end)
    {
        _rank.UpdatePlayerPosition(position, lastSeenPosition);
        _sign.ShowRunning(Phrases.TournamentNumber(position), end, EndTournament);
    }

    /// <summary>Shows the player's position, and saves that they have seen it.</summary>
    private void ShowCurrentPlace(ActiveStarTournament tournament)
    {
        var position = Tournaments.GetPlayerPositionAtCheckTime(GameClock.UtcNow)?.Position ?? 0;
        ShowPlace(position, tournament.LastSeenPosition, tournament.EndTime);
        if (position != tournament.LastSeenPosition) SaveData.SetActiveTournament(tournament with { LastSeenPosition = position });
    }

    private PopupMenu ReportTapAndChoosePopup()
    {
        TrackingManager.StarTournamentOpened();
        return Tournaments.FindCurrentPopups().FirstOrDefault();
    }

    /// <summary>Updates the shortcut. If the player is looking at the map, the result is shown immediately.</summary>
    private void EndTournament()
    {
        TryShowAccessPoint();
        if (UIService is { CurrentMenu: GameMenu.Saga, CurrentPopup: PopupMenu.None })
            UIService.ShowPopups(Tournaments.FindCurrentPopups(), clearStack: false);
    }
}

/// <summary>Shows an arrow if the player's position in the tournament has changed since they last saw it.</summary>
internal sealed class StarTournamentRankPosition : Widget
{
    private readonly Picture _slab = new();
    private readonly Stagenode _arrow = new("Arrow") { new Picture(IconArt.Arrow) };
    private readonly Stagenode _badge = new("Face") { Active = false };

    public override Vector2 PreferredSize => new(56);

    /// <param name="lastSeenPosition">The position that the player last saw, or the maximum value if they haven't seen any.</param>
    public void UpdatePlayerPosition(int position, int lastSeenPosition)
    {
        if (position == lastSeenPosition) HideArrows();
        else if (position < lastSeenPosition) MoveUp();
        else MoveDown();
    }

    public void HideArrows() => _badge.Active = false;

    protected override void Build()
    {
        _badge.Add(_slab);
        _badge.Add(new ClipPlayer(Motions.Pop) { PlaysOnEnable = true });
        _badge.Add(_arrow.Fill(10));
        Node.Add(_badge.Fill());
    }

    private void MoveUp() => Point(ColorScheme.Player, 90);

    private void MoveDown() => Point(ColorScheme.Opponent, -90);

    private void Point(ColorScheme colorScheme, float degrees)
    {
        _slab.Sprite = SlabArt.Slab(colorScheme, SlabArt.Pill, 6);
        _badge.Active = true;
        _arrow.Rotation = degrees;
    }
}

/// <summary>The shortcut above the map to an offer that the player has already seen.</summary>
internal partial class OfferAccessPoint : AccessPointViewBase
{
    private readonly AccessPointSign _sign;

    public OfferAccessPoint(LiveEventType type, PopupMenu popup, Sprite picture)
    {
        Type = type;
        _sign = new($"{type}", picture, Phrases.EventPrize, this, new AccessPointButton { PopupMenu = popup, RequiresInternetConnection = true });
    }

    public override LiveEventType Type { get; }

    public override void Init() => Hide();

    public sealed override void Display(string variantID, DateTime endDateTime) => Show(Describe(variantID), endDateTime);

    public sealed override void FirstTimeDisplay(string variantID, DateTime endDateTime)
    {
        Display(variantID, endDateTime);
        _sign.Bump();
    }

    public override void Hide() => _sign.Hide();

    internal void Show(CombinedText line, DateTime end) => _sign.ShowRunning(line, end, Hide);

    /// <summary>Returns a short text with details that the picture doesn't show.</summary>
    protected virtual CombinedText Describe(string variantID) => CombinedText.Empty;
}

/// <summary>The shortcut to the offer for infinite lives. Shows how long they last.</summary>
internal sealed partial class InfiniteLivesAccessPoint() : OfferAccessPoint(LiveEventType.InfiniteLives, PopupMenu.InfiniteLives, TreasureArt.EndlessHeart)
{
    [Injected] private partial IInfiniteLivesConfigProvider Offers { get; }

    protected override CombinedText Describe(string variantID) =>
        Offers.GetInfiniteLivesOfferData(variantID, out var offer) ? Numbers.WriteLength(offer.Duration) : CombinedText.Empty;
}
