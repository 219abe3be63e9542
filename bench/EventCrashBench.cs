using Varnolo.Economy.Payments;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using static Bench.CrashTrial;
using static Gallery.RunningGame;
using GameClock = Varnolo.Core.Utilities.GameClock;

namespace Bench;

/// <summary>
/// Completes events, claims their rewards, and kills the game after a random file operation. At the next start, each event must have paid exactly once. An
/// event that wasn't saved is played again and must not pay a second time.
/// </summary>
static class EventCrashBench
{
    private const int Machines = 4, LivesPerFolder = 10, MaxSteps = 40, StreakGems = 60, RaceGems = 150;
    private const string StreakOffer = "streakFusionOffer4", RaceOffer = "starTournamentOffer1";

    private static readonly DateTime FirstDay = new(2027, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    private static readonly TimeSpan StreakDuration = TimeSpan.FromDays(1), RaceDuration = TimeSpan.FromHours(12);

    public static int Run(int lives) => CrashTrial.Run("rewards", "event-player", Machines, LivesPerFolder, MaxSteps, lives);

    /// <summary>Runs the game until it is killed.</summary>
    public static void Play(string folder, int steps)
    {
        var disk = new CrashingDisk();
        using var host = Start(folder, disk);
        host.Run(
            () => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<IStreakFusionService>().Initialize(), Get<IStarTournamentService>().Initialize()),
            StartTimeout);
        var streaks = Get<IStreakFusionSaveDataProvider>();
        var races = Get<IStarTournamentSaveDataProvider>();
        var popUps = Get<ILiveEventPopUpManager>();
        var saves = Get<IGameStateService>();
        streaks.RewardCollected();
        races.CollectedOutStandingReward();
        Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        host.Run(saves.SaveImmediate, StartTimeout);
        Report(FindProblem(streaks.CompletedCount, races.TournamentCount), streaks.CompletedCount + races.TournamentCount);
        disk.StepsLeft = steps;

        while (true)
        {
            var now = SetClockForEvent(streaks.CompletedCount);
            popUps.SetCurrentLiveEvent(new(LiveEventType.StreakFusion, StreakOffer, now + StreakDuration, now));
            Get<IStreakFusionService>().ActivateStreakFusion();
            while (streaks.TryIncreaseStreak()) host.Step();
            host.Step();
            streaks.RewardCollected();
            host.Step();

            now = SetClockForEvent(races.TournamentCount);
            popUps.SetCurrentLiveEvent(new(LiveEventType.StarTournament, RaceOffer, now + RaceDuration, now));
            Get<IStarTournamentService>().ActivateStarTournament();
            // Win by a wide margin: opponents get stronger with the player, and only first place pays the same amount each time.
            races.TryAddStars(1000 * (races.TournamentCount + 1));
            GameClock.Shift += RaceDuration + TimeSpan.FromHours(1);
            Get<IStarTournamentService>().TryEndActiveTournament();
            host.Step();
            races.CollectedOutStandingReward();
            // The clock jumps several days to the next event, so let the game save first.
            host.Run(saves.SaveImmediate, StartTimeout);
        }
    }

    /// <summary>Sets the clock to the day of an event and returns that time. Each event has its own end date, as in the real schedule.</summary>
    private static DateTime SetClockForEvent(int number)
    {
        var now = FirstDay.AddDays(2 * number);
        GameClock.Shift = now - DateTime.UtcNow;
        return now;
    }

    private static string? FindProblem(int streaks, int races)
    {
        var paidStreaks = CountPaid(LiveEventType.StreakFusion, StreakOffer, StreakDuration, streaks);
        var paidRaces = CountPaid(LiveEventType.StarTournament, RaceOffer, RaceDuration, races);
        var expectedGems = StreakGems * paidStreaks + RaceGems * paidRaces;
        var gems = Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);
        return paidStreaks < streaks || paidRaces < races ? $"{streaks} streaks and {races} races are complete, but {paidStreaks} and {paidRaces} have paid"
            : expectedGems != gems ? $"expected {expectedGems} gems, found {gems}"
            : null;
    }

    private static int CountPaid(LiveEventType type, string variant, TimeSpan duration, int completed) =>
        Enumerable.Range(0, completed + 1)
            .Count(number => Get<IPaymentsDataProvider>().IsClaimed(EventRewards.KeyOf(type, variant, FirstDay.AddDays(2 * number) + duration)));
}
