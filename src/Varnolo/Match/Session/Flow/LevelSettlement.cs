using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Settles the levels of the map when they end, whichever board they were played on: records streaks, attempts, stars, lives and the next level, and
/// notifies the services that give rewards.
/// </summary>
internal sealed partial class LevelSettlement() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial MapPopups Popups { get; }

    /// <summary>The match that was settled last. A match that ends twice is only settled once.</summary>
    private string? _settledMatchId;

    /// <summary>Raised when a level has ended, with the level and whether it was won. Nothing has been recorded yet.</summary>
    public event Action<int, bool>? LevelEnded;

    /// <summary>Raised when the outcome of a level has been recorded. The results aren't shown yet.</summary>
    public event Action<LevelOutcome>? LevelSettled;

    /// <summary>The outcome of the last level, or null before the first one in this run of the game.</summary>
    public LevelOutcome? LastOutcome { get; private set; }

    private CharacterNodeManager Nodes => SagaService.MainSaga.NodeManager;

    /// <summary>Settles a match of the newer board, unless it wasn't a level on the map.</summary>
    public void SettleIfLevel(MatchData match, EndMatchMoveData end)
    {
        if (match.MatchParameters.Metadata is not PvEMatchMetadata { SagaLevel: > 0 and var level }) return;
        var isWon = end.WinningPlayerId == match.MatchParameters.PlayerId;
        Settle(match.MatchParameters.MatchId, level, isWon, isWon ? CountScore(match, level) : LevelScore.None);
    }

    /// <summary>Settles a game of the older board, unless it wasn't a level on the map.</summary>
    public void SettleIfLevel(GameResults results)
    {
        if (results.Parameters.Launcher is not Saga || results.GetOpponentProfile<CharacterProfile>() is not { } opponent) return;
        var isWon = results.Winner.Profile?.IsLocalPlayer == true;
        // The value of the winner's rank is their number of points. The rank itself is their number of stars.
        var score = isWon ? new LevelScore(Points: (int)results.Winner.RankValue, Stars: (int)results.Winner.Rank) : LevelScore.None;
        Settle(results.Parameters.GameId, opponent.Level, isWon, score);
    }

    private LevelScore CountScore(MatchData match, int level)
    {
        var scoring = StarScoring.GetConfigForLevel(level);
        var points = StarScoringOperations.GetStarPoints(scoring.ScoringPoints, match, match.MatchParameters.PlayerId);
        return new LevelScore(points, StarScoringOperations.GetStarLevel(points, scoring.StarThresholds));
    }

    private void Settle(string? matchId, int level, bool isWon, LevelScore score)
    {
        if (matchId != null && matchId == _settledMatchId) return;
        _settledMatchId = matchId;
        GameEvent.NotifySafely(() => LevelEnded?.Invoke(level, isWon));
        var outcome = Record(matchId, level, isWon, score);
        LastOutcome = outcome;
        Log.Info($"[LevelSettlement] Level {level}: {outcome}");
        if (outcome.IsNextLevelUnlocked) GameEvent.NotifySafely(SagaManagerEventSystem.RaiseMainSagaLevelUp);
        LevelSettled.Raise(outcome, nameof(LevelSettlement));
        Popups.CountLevel();
        PlayerState.ScheduleSave();
    }

    private LevelOutcome Record(string? matchId, int level, bool isWon, LevelScore score)
    {
        var previousStars = PlayerState.GetRank(level);
        // Every win earns at least one star.
        var stars = isWon ? Math.Clamp(score.Stars, 1, LevelState.MaxStars) : 0;

        SagaService.MainSaga.EndChallenge(isWon);
        PlayerState.CountMatch(level, stars);
        var isUnlocked = isWon && TryUnlockNextLevel(level);

        var hasCostLife = !isWon && Lives.TrySpendAtLevel(level);
        ReleaseLife();

        var hasStarChest = level >= Features.GetFeatureNumber("rankingUnlock");
        var newStars = Math.Max(0, stars - previousStars);
        return new LevelOutcome(
            matchId,
            level,
            isWon,
            score.Points,
            stars,
            StarsBefore: previousStars,
            ChestStars: hasStarChest ? newStars : 0,
            IsNextLevelUnlocked: isUnlocked,
            HasCostLife: hasCostLife);
    }

    /// <summary>Unlocks the next level if this was the last unlocked one. Otherwise does nothing.</summary>
    public bool TryUnlockNextLevel(int level)
    {
        if (PlayerState.HasWon(level)) return false;
        var nextLevel = PlayerState.Progress.UnlockNextLevel();
        Nodes.CharacterNodeProgressSet!.UnlockLevel(nextLevel);
        PlayerState.ScheduleSave();
        TrackingManager.OnNextLevelUnlocked(level);
        return true;
    }

    /// <summary>Releases the life that was reserved for a level.</summary>
    public void ReleaseLife()
    {
        Lives.ClearReserved();
        Lives.ClearInfiniteStart();
        PlayerState.ScheduleSave();
    }

    protected override Task OnInitialize() => Task.WhenAll(SagaService.Initialize(), StarScoring.Initialize());
}
