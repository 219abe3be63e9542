using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>The player's tournament, and the ones that they have finished. Every change is saved.</summary>
public interface IStarTournamentSaveDataProvider : IService
{
    /// <summary>Whether a tournament is running now.</summary>
    bool HasActiveTournament([NotNullWhen(true)] out ActiveStarTournament? active);

    /// <summary>
    /// Whether the last tournament is over, but not archived yet. It's kept unchanged until its reward is collected or the next one
    /// starts, in case this machine's clock was ahead.
    /// </summary>
    bool HasEndedTournament([NotNullWhen(true)] out ActiveStarTournament? ended);

    bool HasOutStandingReward([NotNullWhen(true)] out OutStandingRewardData? reward);

    /// <summary>The archived tournaments, oldest first.</summary>
    IReadOnlyList<HistoricData> Finished { get; }

    /// <summary>The average number of stars that the player collects. 0 before the first tournament has been archived.</summary>
    float AverageScore { get; }

    /// <summary>Starts a tournament, or updates the running one.</summary>
    void SetActiveTournament(ActiveStarTournament tournament);

    /// <summary>Adds stars to the running tournament. Returns false if there is none.</summary>
    bool TryAddStars(int stars);

    /// <summary>Archives the tournament, and sets its reward aside.</summary>
    void EndActiveTournament(HistoricData result, OutStandingRewardData? reward);

    /// <summary>Grants the reward that is waiting and returns its chests. Returns none if no reward is waiting.</summary>
    IReadOnlyList<PaidChest> GrantReward();

    /// <summary>How often the player has opened the popup that explains tournaments.</summary>
    int InfoPopupViewCount { get; }

    void IncrementLeaderboardViewCount();
    void IncrementInfoPopupViewCount();
    void ClearInfoPopupViewCount();
}

/// <summary>Saved as part of the older game state. While tournaments are switched off, the saved data stays unchanged.</summary>
internal sealed partial class StarTournamentSaveDataProvider() : BaseService(autoInitialize: true), IStarTournamentSaveDataProvider, IGameStateRecord
{
    private const string FieldName = "starTournamentData";

    /// <summary>How many finished tournaments are kept: those of about a year.</summary>
    private const int MaxHistory = 100;

    private static readonly JsonSerializerSettings JsonSettings = new() { DateTimeZoneHandling = DateTimeZoneHandling.Utc };

    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial EventRewards Rewards { get; }

    private StarTournamentSaveData _data = new();

    public float AverageScore => _data.Historic.Count == 0 ? 0 : (float)_data.Historic.Average(static past => (double)past.Score);

    public int InfoPopupViewCount => _data.InfoPopupViewCount;

    public IReadOnlyList<HistoricData> Finished => _data.Historic;

    public string Serialize() => JsonConvert.SerializeObject(_data, JsonSettings);

    public void Deserialize(string text)
    {
        try
        {
            var stored = text.Length == 0 ? null : JsonConvert.DeserializeObject<StarTournamentSaveData>(text, JsonSettings);
            _data = stored ?? new();
        }
        catch (JsonException exception)
        {
            Log.Error($"[StarTournamentSaveDataProvider] Could not read the tournament; moved its data to another field: {exception.Message}");
            // Move the unreadable data to another field. If it stayed in this one, no later tournament could be saved.
            SaveGameManager.KeepAside(FieldName, text);
            _data = new();
        }
    }

    public bool HasActiveTournament([NotNullWhen(true)] out ActiveStarTournament? active)
    {
        var isRunning = _data.Active?.IsRunningAt(GameClock.UtcNow) == true;
        active = isRunning ? _data.Active : null;
        return active != null;
    }

    public bool HasEndedTournament([NotNullWhen(true)] out ActiveStarTournament? ended)
    {
        var hasEnded = _data.Active?.EndTime <= GameClock.UtcNow;
        ended = hasEnded ? _data.Active : null;
        return ended != null;
    }

    public bool HasOutStandingReward([NotNullWhen(true)] out OutStandingRewardData? reward)
    {
        reward = _data.OutstandingReward;
        return reward != null;
    }

    public void SetActiveTournament(ActiveStarTournament tournament) => Change(data => data.Active = tournament);

    public bool TryAddStars(int stars)
    {
        if (!HasActiveTournament(out var active)) return false;
        SetActiveTournament(active with { PlayerStarCount = active.PlayerStarCount + stars });
        return true;
    }

    public void IncrementLeaderboardViewCount()
    {
        if (_data.Active is { } active) SetActiveTournament(active with { LeaderboardViewCount = active.LeaderboardViewCount + 1 });
    }

    public void EndActiveTournament(HistoricData result, OutStandingRewardData? reward)
    {
        if (_data.Active == null) return;
        // If the player hasn't collected the previous reward, grant it now. They receive all of it, but its chests aren't shown.
        if (_data.OutstandingReward != null) GrantReward();
        Change(data =>
        {
            data.Historic = [.. data.Historic.TakeLast(MaxHistory - 1), result];
            data.OutstandingReward = reward;
            data.Active = null;
        });
    }

    public void IncrementInfoPopupViewCount() => Change(static data => data.InfoPopupViewCount++);

    public void ClearInfoPopupViewCount() => Change(static data => data.InfoPopupViewCount = 0);

    public IReadOnlyList<PaidChest> GrantReward()
    {
        if (_data.OutstandingReward is not { } reward) return [];
        // EndActiveTournament saves a tournament and its reward together, so the reward belongs to the last one.
        var finished = _data.Historic.LastOrDefault();
        Change(static data => data.OutstandingReward = null);
        var items = (reward.RewardItems ?? []).Select(static item => item.ToRewardItem()).OfType<RewardItem>();
        string[] chestIds = string.IsNullOrWhiteSpace(reward.ChestId) ? [] : [reward.ChestId];
        return Rewards.Pay(LiveEventType.StarTournament, finished.VariantId ?? "unknown", finished.EndTime, items, chestIds);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Features.Initialize(), SaveGameManager.Initialize());
        if (Features.GetFeatureState("starTournament")) SaveGameManager.AddRecord(FieldName, this);
    }

    private void Change(Action<StarTournamentSaveData> change)
    {
        change(_data);
        SaveGameManager.ScheduleSave();
    }
}
