using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Sagas;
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
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives Lives { get; }

    private CharacterNodeManager Nodes => SagaService.MainSaga.NodeManager;

    /// <param name="points">The points of the match. Like the stars, they are 0 if it was lost.</param>
    public LevelOutcome Settle(string? matchId, int level, bool isWon, int points, int stars)
    {
        var previousStars = PlayerState.GetRank(level);
        stars = isWon ? Math.Clamp(stars, 1, LevelState.MaxStars) : 0;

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
            points,
            stars,
            StarsBefore: previousStars,
            ChestStars: hasStarChest ? newStars : 0,
            IsNextLevelUnlocked: isUnlocked,
            HasCostLife: hasCostLife);
    }

    /// <summary>Records the result of a level. A worse result doesn't reduce the stars.</summary>
    public void SetResult(int level, int stars) => PlayerState.Progress.SetLevelResult(level, stars);

    /// <summary>Unlocks the next level if this was the last unlocked one. Otherwise does nothing.</summary>
    public bool TryUnlockNextLevel(int level)
    {
        if (level < PlayerState.NextLevel) return false;
        var nextLevel = PlayerState.Progress.UnlockNextLevel();
        Nodes.CharacterNodeProgressSet!.UnlockChallenger(nextLevel);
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

    protected override Task OnInitialize() => SagaService.Initialize();
}
