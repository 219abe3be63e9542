using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>The tournament in which the player competes with generated opponents for stars. Completely hidden while the feature is off.</summary>
public interface IStarTournamentService : IService
{
    /// <summary>Starts the tournament that the player is invited to.</summary>
    void ActivateStarTournament();

    /// <summary>The current standings, best first. Empty if no tournament is running.</summary>
    IReadOnlyList<StarTournamentPositionModel> GetStandings();

    /// <summary>Returns the player's position at the given time, or null if no tournament is running.</summary>
    StarTournamentPositionModel? GetPlayerPositionAtCheckTime(DateTime checkTime);

    /// <summary>Archives the last tournament if its time is over, and sets its reward aside. Until then, it's only hidden.</summary>
    void TryEndActiveTournament();

    /// <summary>Grants the reward of the last tournament and returns its chests to be shown.</summary>
    IReadOnlyList<PaidChest> CollectedOutStandingReward();

    /// <summary>Gets the tournament that the player is taking part in or, if there is none, the one that they are invited to.</summary>
    bool TryGetCurrentStarTournamentData(out StarTournamentOfferData offer, out DateTime endDateTime);

    /// <summary>Gets the time until the player should be reminded that their reward is waiting. Returns false if there won't be one.</summary>
    bool TryGetTimeTillCompletion(out TimeSpan time);

    /// <summary>Gets the time until the player should be reminded that the tournament ends soon. Returns false if they aren't in one.</summary>
    bool TryGetTimeTillEndingRange(out TimeSpan time);

    /// <summary>
    /// Whether others will overtake the player if they don't play for a while. If so, gets the time until the player should be reminded of that.
    /// </summary>
    bool DoesPlayerRankChangeInFuture(out TimeSpan time);

    /// <summary>Returns the popups to show when the tournament appears by itself.</summary>
    IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger);

    /// <summary>Returns the popups to show when the player taps the tournament's button.</summary>
    IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups();

    /// <summary>Whether the player has only just entered the tournament, and hasn't seen the leaderboard yet.</summary>
    bool HasPlayerEnteredTournament();

    bool HasOutstandingRewards() => HasOutstandingReward(out _);
    bool HasOutstandingReward([NotNullWhen(true)] out OutStandingRewardData? reward);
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
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial TimeService TimeService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private static DateTime Now => GameClock.UtcNow;

    private bool IsOn => Features.GetFeatureState("starTournament");

    private ActiveStarTournament? Active => IsOn && SaveData.HasActiveTournament(out var active) ? active : null;

    private bool HasJustEntered => Active is { IsEntered: true, LeaderboardViewCount: 0 };

    public void ActivateStarTournament()
    {
        var invitation = PopUps.CurrentLiveEvent;
        if (!IsOn || invitation.LiveEventType != LiveEventType.StarTournament) return;
        if (!Offers.GetStarTournamentOfferData(invitation.VariantID, out var offer))
            throw new InvalidOperationException("Unable to activate star tournament with non-existant config.");
        // Otherwise, the new tournament would replace the last one before that has been archived.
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

    public IReadOnlyList<PaidChest> CollectedOutStandingReward()
    {
        // If the tournament has ended but isn't archived yet, neither is its reward set aside.
        if (!SaveData.HasOutStandingReward(out _)) TryEndActiveTournament();
        if (SaveData.HasOutStandingReward(out var reward)) TrackReward(reward);
        return SaveData.CollectedOutStandingReward();
    }

    public bool TryGetCurrentStarTournamentData(out StarTournamentOfferData offer, out DateTime endDateTime)
    {
        if (Active is { } active)
        {
            offer = active.Config;
            endDateTime = active.EndTime;
            return true;
        }
        var invitation = PopUps.CurrentLiveEvent;
        endDateTime = invitation.EndDateTime;
        var isInvited = IsOn && invitation.LiveEventType == LiveEventType.StarTournament;
        if (isInvited) return Offers.GetStarTournamentOfferData(invitation.VariantID, out offer);
        Log.Warning("[StarTournamentService] Current live event is not StarTournament, something went wrong.");
        // There is no offer without an ID, so this sets an empty one and returns false.
        return Offers.GetStarTournamentOfferData(variantID: null, out offer);
    }

    public bool TryGetTimeTillCompletion(out TimeSpan time)
    {
        if (Active is { IsEntered: true } active)
        {
            time = active.EndTime - Now;
            return true;
        }
        // The tournament is already over, but the player may not have collected their reward yet.
        var isRewardWaiting = HasOutstandingReward(out _);
        time = isRewardWaiting ? AlmostAtOnce : TimeSpan.MaxValue;
        return isRewardWaiting;
    }

    public bool TryGetTimeTillEndingRange(out TimeSpan time)
    {
        time = TimeSpan.MaxValue;
        if (Active is not { IsEntered: true } active) return false;
        var endingSoonTime = active.EndTime.AddHours(-Offers.EndingSoonTime);
        var wait = endingSoonTime - Now;
        time = wait > TimeSpan.Zero ? wait : TimeSpan.Zero;
        return true;
    }

    public bool DoesPlayerRankChangeInFuture(out TimeSpan time)
    {
        time = TimeSpan.MaxValue;
        var now = Now;
        var checkTime = now.AddHours(Offers.PlayerInactiveTime);
        if (Active is not { IsEntered: true } active || active.EndTime < checkTime) return false;
        var losesPlaces = GetPlayerPositionAtCheckTime(checkTime)!.Position > GetPlayerPositionAtCheckTime(now)!.Position;
        if (!losesPlaces) return false;
        time = checkTime - now;
        return true;
    }

    public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger)
    {
        if (!IsOn) return [];
        if (HasOutstandingReward(out _)) return [PopupMenu.StarTournamentReward];
        // Players who have just entered see the leaderboard instead, as news.
        return HasJustEntered ? [] : [PopupMenu.StarTournamentStart];
    }

    public IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups()
    {
        if (HasOutstandingReward(out _)) return [PopupMenu.StarTournamentReward];
        if (Active is not { } active) return [];
        return active.IsEntered ? [PopupMenu.StarTournamentLeaderboard] : [PopupMenu.StarTournamentInfo];
    }

    public bool HasPlayerEnteredTournament() => HasJustEntered;

    public bool HasOutstandingReward([NotNullWhen(true)] out OutStandingRewardData? reward)
    {
        reward = null;
        if (!IsOn) return false;
        if (SaveData.HasOutStandingReward(out reward)) return true;
        // The last tournament may have ended without being archived yet.
        if (SaveData.HasEndedTournament(out var ended) && !IsRunningByNetworkTime(ended)) reward = FindReward(ended);
        return reward != null;
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            BotCurves.Initialize(), BotNames.Initialize(), Offers.Initialize(), Features.Initialize(), SaveGameManager.Initialize(), SaveData.Initialize());
        GameEvent.OnLevelSettled += CountStars;
        Own(new Subscription(() => GameEvent.OnLevelSettled -= CountStars));
    }

    /// <summary>Adds the stars that the level also added to the star chest. Both changes are saved together.</summary>
    private void CountStars(LevelOutcome outcome)
    {
        if (IsOn && outcome.ChestStars > 0) SaveData.TryAddStars(outcome.ChestStars);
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
