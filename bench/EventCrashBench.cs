using Stagix;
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
    /// <summary>What a completed streak and a won race pay.</summary>
    private const int StreakGems = 60, RaceGems = 150;

    private const string StreakOffer = "streakFusionOffer4", RaceOffer = "starTournamentOffer1";

    /// <summary>How far apart two events of the same kind start.</summary>
    private const int DaysBetweenEvents = 2;

    private static readonly DateTime FirstDay = new(2027, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    private static readonly TimeSpan StreakDuration = TimeSpan.FromDays(1), RaceDuration = TimeSpan.FromHours(12);

    public static int Run(int lives) => new CrashTrial("rewards", "event-player", lives) { Machines = 4, LivesPerFolder = 10, MaxSteps = 40 }.Run();

    /// <summary>Runs the game until it is killed. It first reports whether all events have paid, and then plays more of them.</summary>
    public static void Play(string folder, int steps)
    {
        var disk = new CrashingDisk();
        using var host = Start(folder, disk);
        host.Run(
            () => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<IStreakFusionService>().Initialize(), Get<IStarTournamentService>().Initialize()),
            StartTimeout);
        var streaks = Get<IStreakFusionSaveDataProvider>();
        var races = Get<IStarTournamentSaveDataProvider>();
        // Claim what the player had earned before the crash.
        streaks.GrantReward();
        races.GrantReward();
        Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        Save(host);
        Report(FindProblem(streaks.CompletedCount, races.TournamentCount), streaks.CompletedCount + races.TournamentCount);

        disk.StepsLeft = steps;
        while (true)
        {
            PlayStreak(host, streaks);
            PlayRace(host, races);
            // The clock jumps several days to the next event, so let the game save first.
            Save(host);
        }
    }

    private static void PlayStreak(HeadlessHost host, IStreakFusionSaveDataProvider streaks)
    {
        OpenEvent(LiveEventType.StreakFusion, StreakOffer, StreakDuration, number: streaks.CompletedCount);
        Get<IStreakFusionService>().ActivateStreakFusion();
        while (streaks.TryIncreaseStreak()) host.Step();
        host.Step();
        streaks.GrantReward();
        host.Step();
    }

    private static void PlayRace(HeadlessHost host, IStarTournamentSaveDataProvider races)
    {
        OpenEvent(LiveEventType.StarTournament, RaceOffer, RaceDuration, number: races.TournamentCount);
        Get<IStarTournamentService>().ActivateStarTournament();
        // Win by a wide margin: opponents get stronger with the player, and only first place pays the same amount each time.
        races.TryAddStars(1000 * (races.TournamentCount + 1));
        GameClock.Shift += RaceDuration + TimeSpan.FromHours(1);
        Get<IStarTournamentService>().TryEndActiveTournament();
        host.Step();
        races.GrantReward();
    }

    /// <summary>Sets the clock to the start of an event and shows its invitation. Each event has its own end date, as in the real schedule.</summary>
    /// <param name="number">How many events of this kind the player has completed before.</param>
    private static void OpenEvent(LiveEventType type, string variant, TimeSpan duration, int number)
    {
        var start = GetStart(number);
        GameClock.Shift = start - DateTime.UtcNow;
        Get<ILiveEventPopUpManager>().SetCurrentLiveEvent(new(type, variant, start + duration, start));
    }

    private static DateTime GetStart(int number) => FirstDay.AddDays(DaysBetweenEvents * number);

    private static void Save(HeadlessHost host) => host.Run(Get<IGameStateService>().SaveImmediate, StartTimeout);

    private static string? FindProblem(int streaks, int races)
    {
        var paidStreaks = CountPaid(LiveEventType.StreakFusion, StreakOffer, StreakDuration, streaks);
        var paidRaces = CountPaid(LiveEventType.StarTournament, RaceOffer, RaceDuration, races);
        if (paidStreaks < streaks || paidRaces < races)
            return $"{streaks} streaks and {races} races are complete, but {paidStreaks} and {paidRaces} have paid";
        var expectedGems = StreakGems * paidStreaks + RaceGems * paidRaces;
        var gems = Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);
        return expectedGems == gems ? null : $"expected {expectedGems} gems, found {gems}";
    }

    /// <summary>Counts the events that have paid. The last one may have paid although it isn't saved as completed.</summary>
    private static int CountPaid(LiveEventType type, string variant, TimeSpan duration, int completed) => Enumerable.Range(0, completed + 1)
        .Count(number => Get<IPaymentsDataProvider>().IsClaimed(EventRewards.KeyOf(type, variant, GetStart(number) + duration)));
}
