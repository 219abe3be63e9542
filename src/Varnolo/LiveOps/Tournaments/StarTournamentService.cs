using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>The tournament in which the player competes with generated opponents for stars. Completely hidden while the feature is off.</summary>
public interface IStarTournamentService : IService
{
    /// <summary>Whether all stars count, and not only new ones. After the last level, there are soon too few new stars left to enter a tournament.</summary>
    bool CountsAllStars { get; }

    /// <summary>Starts the tournament that the player is invited to.</summary>
    void ActivateStarTournament();

    /// <summary>The current standings, best first. Empty if no tournament is running.</summary>
    IReadOnlyList<StarTournamentPositionModel> GetStandings();

    /// <summary>Returns the player's position at the given time, or null if no tournament is running.</summary>
    StarTournamentPositionModel? GetPlayerPositionAtCheckTime(DateTime checkTime);

    /// <summary>Archives the last tournament if its time is over, and sets its reward aside. Until then, it's only hidden.</summary>
    void TryEndActiveTournament();

    /// <summary>Grants the reward of the last tournament and returns its chests to be shown.</summary>
    IReadOnlyList<PaidChest> GrantReward();

    /// <summary>
    /// Returns the tournament that the player is taking part in or, if there is none, the one that they are invited to. Null if there is neither.
    /// </summary>
    (StarTournamentOfferData Offer, DateTime End)? FindOffer();

    /// <summary>Returns the time until the player should be reminded that their reward is waiting. Null if there won't be one.</summary>
    TimeSpan? GetTimeUntilResult();

    /// <summary>Returns the time until the player should be reminded that the tournament ends soon. Null if they aren't in one.</summary>
    TimeSpan? GetTimeUntilEndingSoon();

    /// <summary>Returns how long the player can stay away before they are reminded that others have overtaken them. Null if none will overtake them.</summary>
    TimeSpan? GetTimeUntilOvertakenReminder();

    /// <summary>
    /// Returns the popups to show when the tournament appears by itself: the reward that is waiting, or an invitation. The first one comes with an explanation,
    /// and players without a name are asked for one, because others will see it.
    /// </summary>
    IReadOnlyList<PopupMenu> FindPopupsToSurface();

    /// <summary>Returns the popups for the tournament's current state.</summary>
    IReadOnlyList<PopupMenu> FindCurrentPopups();

    /// <summary>Whether the player has only just entered the tournament, and hasn't seen the leaderboard yet.</summary>
    bool HasJustEntered { get; }

    bool HasOutstandingRewards();

    /// <summary>Returns the reward that is waiting for the player, or null if there is none.</summary>
    OutStandingRewardData? FindOutstandingReward();
}

/// <inheritdoc cref="IStarTournamentService"/>
internal sealed partial class StarTournamentService() : BaseService(autoInitialize: true), IStarTournamentService
{
    /// <summary>When to remind the player of something that's already waiting for them.</summary>
    private static readonly TimeSpan AlmostAtOnce = TimeSpan.FromSeconds(1);

    private static readonly TimeSpan ClockTolerance = TimeSpan.FromMinutes(5);

    [Injected] private partial IStarTournamentConfigProvider Offers { get; }
    [Injected] private partial IStarTournamentSaveDataProvider SaveData { get; }
    [Injected] private partial IBotNamesProvider BotNames { get; }
    [Injected] private partial IBotCurveProvider BotCurves { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial TimeService TimeService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private static DateTime Now => GameClock.UtcNow;

    private bool IsOn => Features.GetFeatureState("starTournament");

    private ActiveStarTournament? Active => IsOn && SaveData.HasActiveTournament(out var active) ? active : null;

    public bool CountsAllStars => PlayerState.HasWon(SagaProgression.LastLevel);

    public bool HasJustEntered => Active is { IsEntered: true, LeaderboardViewCount: 0 };

    public void ActivateStarTournament()
    {
        var invitation = PopUps.CurrentLiveEvent;
        if (!IsOn || invitation.LiveEventType != LiveEventType.StarTournament) return;
        if (!Offers.GetStarTournamentOfferData(invitation.VariantID, out var offer))
            throw new InvalidOperationException("Unable to activate star tournament with non-existant config.");
        // Archive the last tournament first, because the new one replaces it.
        TryEndActiveTournament();
        var tournament = new ActiveStarTournament { Config = offer, StartTime = invitation.StartDateTime, EndTime = invitation.EndDateTime };
        var tournamentWithBots = StarTournamentBots.GenerateBots(tournament, BotNames, BotCurves, SaveData.AverageScore, Now);
        SaveData.SetActiveTournament(tournamentWithBots);
        TrackingManager.StarTournamentStarted();
    }

    public IReadOnlyList<StarTournamentPositionModel> GetStandings() => GetStandingsAt(Now);

    public StarTournamentPositionModel? GetPlayerPositionAtCheckTime(DateTime checkTime) => Array.Find(GetStandingsAt(checkTime), static row => row.IsPlayer);

    public void TryEndActiveTournament()
    {
        if (!IsOn || !SaveData.HasEndedTournament(out var ended)) return;
        var result = new HistoricData(ended.Config.VariantID, ended.PlayerStarCount, FindFinalPosition(ended), ended.EndTime);
        SaveData.EndActiveTournament(result, FindReward(ended));
    }

    public IReadOnlyList<PaidChest> GrantReward()
    {
        // The reward is only set aside when the tournament is archived, which may not have happened yet.
        if (!SaveData.HasOutStandingReward(out _)) TryEndActiveTournament();
        if (SaveData.HasOutStandingReward(out var reward)) TrackReward(reward);
        return SaveData.GrantReward();
    }

    public (StarTournamentOfferData Offer, DateTime End)? FindOffer()
    {
        if (Active is { } active) return (active.Config, active.EndTime);
        var invitation = PopUps.CurrentLiveEvent;
        if (!IsOn || invitation.LiveEventType != LiveEventType.StarTournament)
        {
            Log.Warning("[StarTournamentService] Current live event is not StarTournament, something went wrong.");
            return null;
        }
        return Offers.GetStarTournamentOfferData(invitation.VariantID, out var offer) ? (offer, invitation.EndDateTime) : null;
    }

    public TimeSpan? GetTimeUntilResult()
    {
        if (Active is { IsEntered: true } active) return active.EndTime - Now;
        // The tournament is already over, but the player may not have collected their reward yet.
        return HasOutstandingRewards() ? AlmostAtOnce : null;
    }

    public TimeSpan? GetTimeUntilEndingSoon()
    {
        if (Active is not { IsEntered: true } active) return null;
        var endingSoonTime = active.EndTime.AddHours(-Offers.EndingSoonTime);
        var wait = endingSoonTime - Now;
        return wait > TimeSpan.Zero ? wait : TimeSpan.Zero;
    }

    public TimeSpan? GetTimeUntilOvertakenReminder()
    {
        if (Active is not { IsEntered: true } active) return null;
        var now = Now;
        var timeAway = TimeSpan.FromHours(Offers.PlayerInactiveTime);
        var returnTime = now + timeAway;
        if (active.EndTime < returnTime) return null;
        var currentPosition = GetPlayerPositionAtCheckTime(now)!.Position;
        var positionOnReturn = GetPlayerPositionAtCheckTime(returnTime)!.Position;
        return positionOnReturn > currentPosition ? timeAway : null;
    }

    public IReadOnlyList<PopupMenu> FindPopupsToSurface()
    {
        if (!IsOn) return [];
        if (HasOutstandingRewards()) return [PopupMenu.StarTournamentReward];
        // Players who have just entered see the leaderboard instead, as news.
        if (HasJustEntered) return [];
        var popups = new List<PopupMenu>();
        if (SaveData.InfoPopupViewCount == 0) popups.Add(PopupMenu.StarTournamentInfo);
        if (string.IsNullOrEmpty(CharacterManager.Player.Username)) popups.Add(PopupMenu.UserNameInput);
        popups.Add(PopupMenu.StarTournamentStart);
        return popups;
    }

    public IReadOnlyList<PopupMenu> FindCurrentPopups()
    {
        if (HasOutstandingRewards()) return [PopupMenu.StarTournamentReward];
        if (Active is not { } active) return [];
        return active.IsEntered ? [PopupMenu.StarTournamentLeaderboard] : [PopupMenu.StarTournamentInfo];
    }

    public bool HasOutstandingRewards() => FindOutstandingReward() != null;

    public OutStandingRewardData? FindOutstandingReward()
    {
        if (!IsOn) return null;
        if (SaveData.HasOutStandingReward(out var reward)) return reward;
        // The last tournament may have ended without being archived yet.
        if (!SaveData.HasEndedTournament(out var ended) || IsRunningByNetworkTime(ended)) return null;
        return FindReward(ended);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            BotCurves.Initialize(), BotNames.Initialize(), Offers.Initialize(), Features.Initialize(), SaveGameManager.Initialize(), SaveData.Initialize());
        GameEvent.OnLevelSettled += CountStars;
        Own(new Subscription(() => GameEvent.OnLevelSettled -= CountStars));
    }

    /// <summary>Adds the level's stars to the score. The score and the star chest are saved together.</summary>
    private void CountStars(LevelOutcome outcome)
    {
        var stars = CountsAllStars ? outcome.Stars : outcome.ChestStars;
        if (IsOn && stars > 0) SaveData.TryAddStars(stars);
    }

    /// <summary>Whether the tournament is still running by network time. This happens if the machine's clock is ahead.</summary>
    private bool IsRunningByNetworkTime(ActiveStarTournament ended) => ended.EndTime > TimeService.GetOffsetUtcDateTime() + ClockTolerance;

    /// <summary>Returns what the player has won, or null if they have won nothing.</summary>
    private OutStandingRewardData? FindReward(ActiveStarTournament ended)
    {
        if (!ended.IsEntered) return null;
        var position = FindFinalPosition(ended);
        var reward = ended.Config.GetReward(position);
        return reward == null ? null : new(position, ended.PlayerStarCount, reward.ChestId, [.. reward.Items]);
    }

    private void TrackReward(OutStandingRewardData reward)
    {
        TrackingManager.StarTournamentLeaderboardRewardReceived(reward.ChestId, reward.RewardItems.Select(static item => $"{item}"));
        TrackingManager.StarTournamentCompleted(reward.FinalStarCount, reward.FinalPosition);
    }

    private int FindFinalPosition(ActiveStarTournament ended) => CalculateStandings(ended, ended.EndTime).First(static row => row.IsPlayer).Position;

    private StarTournamentPositionModel[] GetStandingsAt(DateTime time) => Active is { } active ? CalculateStandings(active, time) : [];

    private StarTournamentPositionModel[] CalculateStandings(ActiveStarTournament tournament, DateTime time) =>
        StarTournamentBots.CalculatePositionsAtCheckTime(tournament, BotCurves, SaveGameManager.PlayerName, time);
}
