using System.Diagnostics;
using Bench.Levels;
using Levels.Journey;
using Stagix;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Widgets;
using static Gallery.RunningGame;
using GameClock = Varnolo.Core.Utilities.GameClock;

namespace Bench;

/// <summary>
/// Simulates whole years of live events: how well players with different daily playing times do in streaks and races, and how many gems events pay compared
/// with levels. Also measures how long it takes to choose an event, and the longest frames of the event popups.
/// </summary>
static class EventBench
{
    private const int Days = 365, DaysBetweenStarts = 371, SampleDistance = 9, LossesBeforeHelp = 3, MatchesPerLevel = 60, FirstLevel = 11,
        LevelsBetweenInvitations = 3, StarsPerChest = 15, RaceSize = 20;
    private const double SecondsBetweenMatches = 12;

    /// <summary>The start of the first simulated year. Each year has its own dates, because the game rewards events with the same end date only once.</summary>
    private static readonly DateTime FirstMonday = new(2026, 12, 21);

    private static readonly int[] MinutesADay = [5, 10, 20, 40];

    /// <summary>The days for which the total number of gems is printed.</summary>
    private static readonly int[] ReportedDays = [1, 2, 4, 7, 10, 14, 21, 30];

    /// <summary>Matches that a regular player has played on one level, and how often they win after several losses.</summary>
    private sealed record LevelSample((bool IsWon, int Stars, double Seconds)[] Matches, double WinsAfterLosses);

    private sealed class Tally
    {
        public readonly List<int> Places = [];
        public int Joined, Completed;
        public double LevelGems, EventGems;

        /// <summary>The level reached by the end of each day, and the total gems earned.</summary>
        public readonly (double Gems, double Level)[] DailyTotals = new (double, double)[ReportedDays[^1] + 1];
    }

    public static void Run(int years)
    {
        using var world = new LevelWorld();
        var levelSamples = Measure(world);
        Task.WaitAll(Get<ILiveOpsService>().Initialize(), Get<IStreakFusionService>().Initialize(), Get<IStarTournamentService>().Initialize());
        var played = 0;
        Console.WriteLine("minutes a day  streaks  completed  races  upper half  first  median place  gems a week from levels  from events");
        foreach (var minutes in MinutesADay)
        {
            var tally = new Tally();
            for (var i = 0; i < years; i++)
            {
                var year = i;
                world.Do(() => PlayYear(minutes, new(year), played++, levelSamples, tally));
            }
            var places = tally.Places.Order().ToArray();
            var weeks = years * Days / 7.0;
            Console.WriteLine(
                $"{minutes,13}{tally.Joined,9}{100.0 * tally.Completed / tally.Joined,10:F0} %"
                + $"{places.Length,7}{Share(places, static place => place <= RaceSize / 2),10:F0} %{Share(places, static place => place == 1),5:F0} %"
                + $"{places[places.Length / 2],14}{tally.LevelGems / weeks,26:F0}{tally.EventGems / weeks,8:F0} (+{100 * tally.EventGems / tally.LevelGems:F0} %)");
            PrintGems(tally, years);
        }
        MeasureEventChoice();
    }

    private static void PrintGems(Tally tally, int years)
    {
        foreach (var day in ReportedDays)
            Console.Write($"  day {day}: {tally.DailyTotals[day].Gems / years:F0} (level {tally.DailyTotals[day].Level / years:F0})");
        Console.WriteLine();
    }

    /// <summary>Prints the longest frame of each popup while it opens, rendered on the CPU at full size.</summary>
    public static void ShowPopups()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.ShowScreen();
        var end = GameClock.UtcNow.AddDays(2);
        var sprites = RewardSprites.Create();
        var chest = new Chest { Name = "a", GraphicsObject = "star", MinJewels = 40, MaxJewels = 40, MinRandomBoosts = 2, MaxRandomBoosts = 2 };
        var race = new ActiveStarTournament
        {
            Config = new() { StarsToEnter = 3, LeaderboardRewards = [new() { MinPositionInclusive = 1, MaxPositionInclusive = 10, ChestId = "a" }] },
            EndTime = end,
        };
        StarTournamentPositionModel[] standings = [.. Enumerable.Range(1, RaceSize)
            .Select(static place => new StarTournamentPositionModel(place, 100 - place, $"Player {place}", place == 12))];
        (string Name, Func<PopupFrame> Build)[] popups =
        [
            ("streak", () => StreakFusionPopUpView.Build(new() { StreakGoal = 5 }, [chest], sprites, null, end, Nothing, Nothing, Nothing)),
            ("race", () => StarTournamentStartPopUpView.Build(race.Config, chest, sprites, end, Nothing, Nothing, Nothing, Nothing)),
            ("rules", () => StarTournamentInfoPopUpView.Build(race.Config, 1, Nothing)),
            ("standings", () => StarTournamentLeaderboardPopUpView.Build(race, standings, _ => chest, Nothing, Nothing, Nothing)),
            ("reward", () => StarTournamentRewardPopUpView.Build(3, [Reward.Gems(75)], Nothing)),
            ("starter pack", () => StarterPackPopup.Build(new() { StarterPackData = new() { Title = "offer.starter-pack" } }, [Reward.Gems(150), Reward.Lives(3)], new("$1.99", "$4.99", 0), new(LiveEventType.StarterPack, "", true, end), Nothing, Nothing)),
        ];
        foreach (var (name, build) in popups) Console.WriteLine($"{name,-14} longest frame {painted.Open(build).Max():F1} ms");

        static void Nothing() { }
    }

    private static LevelSample[] Measure(LevelWorld world)
    {
        (LevelTrial Usual, LevelTrial AfterLosses)[] trials = [.. Itinerary.Tune(Strengths.Read())
            .Where(static level => level.Number >= FirstLevel && level.Number % SampleDistance == 0)
            .Select(level => (world.Prepare(level), world.Prepare(level, LossesBeforeHelp)))];
        var levelSamples = new LevelSample[trials.Length];
        Parallel.For(0, levelSamples.Length, LevelWorld.Threads, i =>
        {
            var (usual, afterLosses) = trials[i];
            var scoring = world.Stars.GetConfigForLevel(usual.Level.Number);
            levelSamples[i] = new(
                [.. usual.PlayAll(ModelPlayer.Regular, MatchesPerLevel)
                    .Select(match => (
                        match.IsWon,
                        match.IsWon ? Math.Max(1, StarScoringOperations.GetStarLevel(match.GetStarPoints(scoring.ScoringPoints), scoring.StarThresholds)) : 0,
                        match.Seconds))],
                afterLosses.Play(ModelPlayer.Regular, MatchesPerLevel).Wins / 100);
        });
        return levelSamples;
    }

    /// <summary>
    /// Simulates a year. The player starts on a random weekday at level 11 and plays in the evening, some days more than others.
    /// </summary>
    private static void PlayYear(int minutes, Random random, int year, LevelSample[] levelSamples, Tally tally)
    {
        var streaks = Get<IStreakFusionSaveDataProvider>();
        var races = Get<IStarTournamentSaveDataProvider>();
        var streakService = Get<IStreakFusionService>();
        var raceService = Get<IStarTournamentService>();
        var liveOps = Get<ILiveOpsService>();
        var popUps = Get<ILiveEventPopUpManager>();
        var coolDowns = Get<ICoolDownTimerProvider>();
        var chests = Get<IChestConfigProvider>();
        var progress = Get<SaveGameManager>().MainSagaProgression;
        ((IGameStateRecord)races).Deserialize("");
        streaks.DebugResetAllStreakData();
        Stage.Current.Prefs.DeleteAll();
        progress.NextLevel = FirstLevel;
        var wallet = Get<IWalletDataProvider>();
        var firstDay = FirstMonday.AddDays(year * DaysBetweenStarts + random.Next(7));
        var levelsSinceInvitation = LevelsBetweenInvitations;
        var losses = 0;
        var chestStars = 0;
        var gemsBefore = tally.LevelGems + tally.EventGems;
        for (var day = 0; day < Days; day++)
        {
            var now = firstDay.AddDays(day).AddHours(17 + 4 * random.NextDouble());
            var secondsLeft = 60 * minutes * (.4 + 1.2 * random.NextDouble());
            while (secondsLeft > 0)
            {
                GameClock.Shift = now - DateTime.UtcNow;
                VisitMap();
                var level = progress.NextLevel;
                var levelSample = levelSamples[Math.Min(levelSamples.Length - 1, level / SampleDistance)];
                var match = levelSample.Matches[random.Next(levelSample.Matches.Length)];
                // The game helps players who have lost several times in a row.
                if (losses >= LossesBeforeHelp && match.IsWon != random.NextDouble() < levelSample.WinsAfterLosses)
                    match = levelSample.Matches.Where(other => other.IsWon != match.IsWon).DefaultIfEmpty(match).First();
                now = now.AddSeconds(match.Seconds + SecondsBetweenMatches);
                secondsLeft = secondsLeft - match.Seconds - SecondsBetweenMatches;
                levelsSinceInvitation++;
                if (!match.IsWon)
                {
                    losses++;
                    streaks.ClearStreak(level);
                    continue;
                }
                losses = 0;
                if (streaks.TryIncreaseStreak() && streaks.HasOutstandingReward(out _)) tally.Completed++;
                // After the last level, start over. The real map keeps getting new levels.
                progress.NextLevel = level < SagaProgression.LastLevel ? level + 1 : FirstLevel;
                races.TryAddStars(match.Stars);
                tally.LevelGems += 5 + (level % 100 == 0 ? 100 : level % 10 == 0 ? 20 : 0) + (level % 10 == 0 ? AverageGems("boss", level) : 0);
                chestStars += match.Stars;
                if (chestStars < StarsPerChest) continue;
                chestStars = 0;
                tally.LevelGems += AverageGems("star", level);
            }
            if (day + 1 >= tally.DailyTotals.Length) continue;
            tally.DailyTotals[day + 1].Gems += tally.LevelGems + tally.EventGems - gemsBefore;
            tally.DailyTotals[day + 1].Level += progress.NextLevel;
        }

        void VisitMap()
        {
            streakService.TryExpireEvent();
            var balanceBefore = wallet.GetAmount(WalletConst.GemID);
            var racesBefore = races.TournamentCount;
            if (streaks.HasOutstandingReward(out _)) streaks.RewardCollected();
            raceService.TryEndActiveTournament();
            if (raceService.HasOutstandingRewards()) races.CollectedOutStandingReward();
            tally.EventGems += wallet.GetAmount(WalletConst.GemID) - balanceBefore;
            if (races.TournamentCount > racesBefore) tally.Places.Add(races.LastPosition);
            if (levelsSinceInvitation < LevelsBetweenInvitations) return;
            if (!liveOps.GetLiveEventForTrigger(SurfacingTriggerType.MainMenuHome, out var liveEvent)) return;
            levelsSinceInvitation = 0;
            coolDowns.UpdateCoolDown(liveEvent.LiveEventType, liveEvent.VariantID!);
            popUps.SetCurrentLiveEvent(liveEvent);
            if (liveEvent.LiveEventType == LiveEventType.StarTournament) raceService.ActivateStarTournament();
            if (liveEvent.LiveEventType != LiveEventType.StreakFusion) return;
            streakService.ActivateStreakFusion();
            tally.Joined++;
        }

        double AverageGems(string type, int level) => chests.GetChestsOfType(type)
            .Where(chest => chest.HasLevel(level))
            .Select(static chest => (chest.MinJewels + chest.MaxJewels) / 2.0)
            .DefaultIfEmpty(0)
            .Average();
    }

    private static void MeasureEventChoice()
    {
        const int Repetitions = 5000;
        var liveOps = Get<ILiveOpsService>();
        for (var i = 0; i < Repetitions; i++) liveOps.GetLiveEventForTrigger(SurfacingTriggerType.MainMenuHome, out _);
        var since = Stopwatch.GetTimestamp();
        for (var i = 0; i < Repetitions; i++) liveOps.GetLiveEventForTrigger(SurfacingTriggerType.MainMenuHome, out _);
        Console.WriteLine($"Choosing an event on the map takes {Stopwatch.GetElapsedTime(since).TotalMilliseconds / Repetitions:F3} ms");
    }

    private static double Share(int[] places, Func<int, bool> condition) => 100.0 * places.Count(condition) / places.Length;
}
