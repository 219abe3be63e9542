using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Sagas;
using Varnolo.Match.Session.Stars;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.Match.Session.Flow;

/// <summary>
/// Records the outcome of a level, whichever board it was played on: streaks, attempts, stars, lives, and the next level.
/// </summary>
internal sealed partial class LevelSettlement() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives Lives { get; }

    private CharacterNodeManager Nodes => SagaService.MainSaga.NodeManager;

    /// <summary>Returns the points and stars for a match that the player has won on the newer board.</summary>
    public LevelScore CountScore(MatchData match, int level)
    {
        var scoring = StarScoring.GetConfigForLevel(level);
        var points = StarScoringOperations.GetStarPoints(scoring.ScoringPoints, match, match.MatchParameters.PlayerId);
        return new LevelScore(points, StarScoringOperations.GetStarLevel(points, scoring.StarThresholds));
    }

    public LevelOutcome Settle(string? matchId, int level, bool isWon, LevelScore score)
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
        if (level < PlayerState.NextLevel) return false;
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
