using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;

namespace Varnolo.Match.Session.Flow;

/// <summary>Writes down what follows from a level that was played, on whichever board: streaks, attempts, stars, lives, the way on.</summary>
internal sealed partial class LevelSettlement() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial Lives Lives { get; }

    private CharacterNodeManager Nodes => SagaService.MainSaga.NodeManager;

    /// <param name="points">What the match was worth, as the stars behind it, if it was won.</param>
    public LevelOutcome Settle(string? matchId, int level, bool isWon, int points, int stars)
    {
        var before = PlayerState.GetRank(level);
        stars = isWon ? Math.Clamp(stars, 1, LevelState.MostStars) : 0;

        SagaService.MainSaga.EndChallenge(isWon);
        PlayerState.CountMatch(level, stars);
        var isUnlocked = isWon && TryUnlockNextLevel(level);

        var hasCostLife = !isWon && Lives.TrySpendAtLevel(level);
        ReleaseLife();

        var chestStars = level >= Features.GetFeatureNumber("rankingUnlock") ? Math.Max(0, stars - before) : 0;
        return new(matchId, level, isWon, points, stars, before, chestStars, isUnlocked, hasCostLife);
    }

    /// <summary>Counts a result of a level; a worse one takes no stars away.</summary>
    public void SetResult(int level, int stars) => PlayerState.Progress.SetLevelResult(level, stars);

    /// <summary>Opens the way behind the last level that was open. An earlier one changes nothing.</summary>
    public bool TryUnlockNextLevel(int level)
    {
        if (level < PlayerState.NextLevel) return false;
        Nodes.CharacterNodeProgressSet!.UnlockChallenger(PlayerState.Progress.UnlockNextLevel());
        PlayerState.ScheduleSave();
        TrackingManager.OnNextLevelUnlocked(level);
        return true;
    }

    /// <summary>What was set aside for a level is free again.</summary>
    public void ReleaseLife()
    {
        Lives.ClearReserved();
        Lives.ClearInfiniteStart();
        PlayerState.ScheduleSave();
    }

    protected override Task OnInitialize() => SagaService.Initialize();
}
