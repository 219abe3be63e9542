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

/// <summary>The race for stars against invented players. While it is switched off nothing of it is to be seen.</summary>
public interface IStarTournamentService : IService
{
    /// <summary>Begins the tournament that the player is invited to.</summary>
    void ActivateStarTournament();

    /// <summary>Everybody as they stand now, the best first; empty without a tournament.</summary>
    IReadOnlyList<StarTournamentPositionModel> GetStandings();

    /// <summary>Null without a tournament.</summary>
    StarTournamentPositionModel? GetPlayerPositionAtCheckTime(DateTime checkTime);

    /// <summary>Files the last tournament away if its time is over, and keeps what it pays. Its prize and the next one do so; nobody sees it before.</summary>
    void TryEndActiveTournament();

    /// <summary>Gives the waiting reward to the player, and answers its chests.</summary>
    IReadOnlyList<PaidChest> CollectedOutStandingReward();

    /// <summary>The running tournament from its own copy, or the one that the player is invited to.</summary>
    bool TryGetCurrentStarTournamentData(out StarTournamentOfferData offer, out DateTime endDateTime);

    // Each tells when it will be worth a reminder, for who takes part.
    bool TryGetTimeTillCompletion(out TimeSpan time);
    bool TryGetTimeTillEndingRange(out TimeSpan time);
    bool DoesPlayerRankChangeInFuture(out TimeSpan time);

    /// <summary>What the tournament shows when it comes by itself.</summary>
    IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger);

    /// <summary>What a tap on its button shows.</summary>
    IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups();

    /// <summary>The player has just collected enough stars, and has not seen where he stands.</summary>
    bool HasPlayerEnteredTournament();

    bool HasOutstandingRewards() => HasOutstandingReward(out _);
    bool HasOutstandingReward([NotNullWhen(true)] out OutStandingRewardData? reward);
}

/// <inheritdoc cref="IStarTournamentService"/>
internal sealed partial class StarTournamentService() : BaseService(autoInitialize: true), IStarTournamentService
{
    private static readonly TimeSpan Soon = TimeSpan.FromSeconds(1), ClockDifference = TimeSpan.FromMinutes(5);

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

    public void ActivateStarTournament()
    {
        var current = PopUps.CurrentLiveEvent;
        if (!IsOn || current.LiveEventType != LiveEventType.StarTournament) return;
        if (!Offers.GetStarTournamentOfferData(current.VariantID, out var offer))
            throw new InvalidOperationException("Unable to activate star tournament with non-existant config.");
        TryEndActiveTournament();
        var tournament = new ActiveStarTournament { Config = offer, StartTime = current.StartDateTime, EndTime = current.EndDateTime };
        SaveData.SetActiveTournament(StarTournamentBots.GenerateBots(tournament, BotNames, BotCurves, SaveData.AverageScore, Now));
        TrackingManager.StarTournamentStarted();
    }

    public IReadOnlyList<StarTournamentPositionModel> GetStandings() => Rank(Now);

    public StarTournamentPositionModel? GetPlayerPositionAtCheckTime(DateTime checkTime) => Array.Find(Rank(checkTime), static row => row.IsPlayer);

    public void TryEndActiveTournament()
    {
        if (IsOn && SaveData.HasEndedTournament(out var ended))
            SaveData.EndActiveTournament(new(ended.Config.VariantID, ended.PlayerStarCount, FindFinalPosition(ended), ended.EndTime), FindReward(ended));
    }

    public IReadOnlyList<PaidChest> CollectedOutStandingReward()
    {
        if (!SaveData.HasOutStandingReward(out var reward))
        {
            TryEndActiveTournament();
            SaveData.HasOutStandingReward(out reward);
        }
        if (reward != null)
        {
            TrackingManager.StarTournamentLeaderboardRewardReceived(reward.ChestId, reward.RewardItems.Select(static item => $"{item}"));
            TrackingManager.StarTournamentCompleted(reward.FinalStarCount, reward.FinalPosition);
        }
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
        var current = PopUps.CurrentLiveEvent;
        endDateTime = current.EndDateTime;
        if (IsOn && current.LiveEventType == LiveEventType.StarTournament) return Offers.GetStarTournamentOfferData(current.VariantID, out offer);
        Log.Warning("[StarTournamentService] Current live event is not StarTournament, something went wrong.");
        return Offers.GetStarTournamentOfferData(null, out offer);
    }

    public bool TryGetTimeTillCompletion(out TimeSpan time)
    {
        time = Active is { IsEntered: true } active ? active.EndTime - Now
            : HasOutstandingReward(out _) ? Soon
            : TimeSpan.MaxValue;
        return time != TimeSpan.MaxValue;
    }

    public bool TryGetTimeTillEndingRange(out TimeSpan time)
    {
        time = TimeSpan.MaxValue;
        if (Active is not { IsEntered: true, EndTime: var end }) return false;
        var wait = end.AddHours(-Offers.EndingSoonTime) - Now;
        time = wait > TimeSpan.Zero ? wait : TimeSpan.Zero;
        return end >= Now;
    }

    public bool DoesPlayerRankChangeInFuture(out TimeSpan time)
    {
        time = TimeSpan.MaxValue;
        var now = Now;
        var wait = TimeSpan.FromHours(Offers.PlayerInactiveTime);
        if (Active is not { IsEntered: true } active
                || active.EndTime < now + wait
                || GetPlayerPositionAtCheckTime(now + wait)!.Position <= GetPlayerPositionAtCheckTime(now)!.Position)
            return false;
        time = wait;
        return true;
    }

    public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger) =>
        !IsOn ? [] : HasOutstandingReward(out _) ? [PopupMenu.StarTournamentReward] : HasPlayerEnteredTournament() ? [] : [PopupMenu.StarTournamentStart];

    public IReadOnlyList<PopupMenu> TryGetTournamentAccessPointPopups() =>
        HasOutstandingReward(out _) ? [PopupMenu.StarTournamentReward]
        : Active is not { } active ? []
        : active.IsEntered ? [PopupMenu.StarTournamentLeaderboard]
        : [PopupMenu.StarTournamentInfo];

    public bool HasPlayerEnteredTournament() => Active is { IsEntered: true, LeaderboardViewCount: 0 };

    public bool HasOutstandingReward([NotNullWhen(true)] out OutStandingRewardData? reward)
    {
        reward = null;
        if (!IsOn) return false;
        if (!SaveData.HasOutStandingReward(out reward) && SaveData.HasEndedTournament(out var ended) && !RunsElsewhere(ended)) reward = FindReward(ended);
        return reward != null;
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(
            BotCurves.Initialize(), BotNames.Initialize(), Offers.Initialize(), Features.Initialize(), SaveGameManager.Initialize(), SaveData.Initialize());
        GameEvent.OnLevelSettled += CountStars;
        Own(new Subscription(() => GameEvent.OnLevelSettled -= CountStars));
    }

    /// <summary>The same stars as the star chest's, and saved in the same step.</summary>
    private void CountStars(LevelOutcome outcome)
    {
        if (IsOn && outcome.ChestStars > 0) SaveData.TryAddStars(outcome.ChestStars);
    }

    /// <summary>The network knows that this machine's clock is ahead.</summary>
    private bool RunsElsewhere(ActiveStarTournament ended) => ended.EndTime > TimeService.GetOffsetUtcDateTime() + ClockDifference;

    private OutStandingRewardData? FindReward(ActiveStarTournament ended)
    {
        var position = FindFinalPosition(ended);
        return ended.IsEntered && ended.Config.GetReward(position) is { } reward
            ? new(position, ended.PlayerStarCount, reward.ChestId, [.. reward.Items]) : null;
    }

    private int FindFinalPosition(ActiveStarTournament ended) => Rank(ended, ended.EndTime).First(static row => row.IsPlayer).Position;

    private StarTournamentPositionModel[] Rank(DateTime time) => Active is { } active ? Rank(active, time) : [];

    private StarTournamentPositionModel[] Rank(ActiveStarTournament tournament, DateTime time) =>
        StarTournamentBots.CalculatePositionsAtCheckTime(tournament, BotCurves, SaveGameManager.PlayerName, time);
}
