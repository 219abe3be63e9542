using Stagix;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using static Gallery.RunningGame;
using GameClock = Varnolo.Core.Utilities.GameClock;

namespace Bench;

/// <summary>Matches that a regular player has played on one level, and how often they win after several losses, from 0 to 1.</summary>
sealed record EventLevelSample((bool IsWon, int Stars, double Seconds)[] Matches, double WinsAfterLosses)
{
    /// <summary>There is a sample for every ninth level.</summary>
    public const int Distance = 9;

    /// <summary>The number of losses in a row after which the game helps the player.</summary>
    public const int LossesBeforeHelp = 3;
}

/// <summary>What players with the same daily playing time have earned in all simulated years.</summary>
sealed class EventTally
{
    /// <summary>The positions that the player has reached in races.</summary>
    public readonly List<int> Places = [];

    /// <summary>The number of streak events that the player has joined and completed.</summary>
    public int Joined, Completed;

    public double LevelGems, EventGems;

    /// <summary>The level reached by the end of each of the first days, and the total gems earned, as sums of all years.</summary>
    public readonly (double Gems, double Level)[] DailyTotals = new (double, double)[EventBench.LastReportedDay + 1];

    public double TotalGems => LevelGems + EventGems;
}

/// <summary>
/// Simulates a year with live events. The player starts on a random weekday at level 11 and plays in the evening, some days more than others.
/// </summary>
sealed class EventYear(EventLevelSample[] levelSamples, EventTally tally, Random random)
{
    public const int Days = 365, FirstLevel = 11;

    private const int LevelsBetweenInvitations = 3, StarsPerChest = 15;
    private const double SecondsBetweenMatches = 12;

    private readonly IStreakFusionSaveDataProvider _streaks = Get<IStreakFusionSaveDataProvider>();
    private readonly IStreakFusionService _streakService = Get<IStreakFusionService>();
    private readonly IStarTournamentSaveDataProvider _races = Get<IStarTournamentSaveDataProvider>();
    private readonly IStarTournamentService _raceService = Get<IStarTournamentService>();
    private readonly IWalletDataProvider _wallet = Get<IWalletDataProvider>();
    private readonly SagaProgression _progress = Get<SaveGameManager>().MainSagaProgression;

    private int _levelsSinceInvitation = LevelsBetweenInvitations;
    private int _losses, _chestStars;

    /// <param name="firstMonday">The Monday of the week in which the player starts.</param>
    public void Play(DateTime firstMonday, int minutesADay)
    {
        ((IGameStateRecord)_races).Deserialize("");
        _streaks.DebugResetAllStreakData();
        Stage.Current.Prefs.DeleteAll();
        _progress.NextLevel = FirstLevel;

        var firstDay = firstMonday.AddDays(random.Next(7));
        var gemsBefore = tally.TotalGems;
        for (var day = 0; day < Days; day++)
        {
            PlayEvening(firstDay.AddDays(day), minutesADay);
            if (day + 1 >= tally.DailyTotals.Length) continue;
            tally.DailyTotals[day + 1].Gems += tally.TotalGems - gemsBefore;
            tally.DailyTotals[day + 1].Level += _progress.NextLevel;
        }
    }

    private void PlayEvening(DateTime date, int minutes)
    {
        var now = date.AddHours(17 + 4 * random.NextDouble());
        var secondsLeft = 60 * minutes * (.4 + 1.2 * random.NextDouble());
        while (secondsLeft > 0)
        {
            GameClock.Shift = now - DateTime.UtcNow;
            VisitMap();
            var match = ChooseMatch();
            now = now.AddSeconds(match.Seconds + SecondsBetweenMatches);
            secondsLeft = secondsLeft - match.Seconds - SecondsBetweenMatches;
            _levelsSinceInvitation++;
            if (match.IsWon) Win(match.Stars);
            else Lose();
        }
    }

    /// <summary>Claims rewards, and joins an event if the game offers one.</summary>
    private void VisitMap()
    {
        _streakService.TryExpireEvent();
        var gemsBefore = _wallet.GetAmount(WalletConst.GemID);
        var racesBefore = _races.TournamentCount;
        if (_streaks.HasOutstandingReward(out _)) _streaks.GrantReward();
        _raceService.TryEndActiveTournament();
        if (_raceService.HasOutstandingRewards()) _races.GrantReward();
        tally.EventGems += _wallet.GetAmount(WalletConst.GemID) - gemsBefore;
        if (_races.TournamentCount > racesBefore) tally.Places.Add(_races.LastPosition);

        if (_levelsSinceInvitation < LevelsBetweenInvitations) return;
        if (Get<ILiveOpsService>().FindEventToShow(SurfacingTriggerType.MainMenuHome) is not { } liveEvent) return;
        _levelsSinceInvitation = 0;
        Get<ICoolDownTimerProvider>().UpdateCoolDown(liveEvent.LiveEventType, liveEvent.VariantID!);
        Get<ILiveEventPopUpManager>().SetCurrentLiveEvent(liveEvent);
        switch (liveEvent.LiveEventType)
        {
            case LiveEventType.StarTournament:
                _raceService.ActivateStarTournament();
                break;
            case LiveEventType.StreakFusion:
                _streakService.ActivateStreakFusion();
                tally.Joined++;
                break;
        }
    }

    /// <summary>Returns a random match from the sample for about this level.</summary>
    private (bool IsWon, int Stars, double Seconds) ChooseMatch()
    {
        var (matches, winsAfterLosses) = levelSamples[Math.Min(levelSamples.Length - 1, _progress.NextLevel / EventLevelSample.Distance)];
        var match = matches[random.Next(matches.Length)];
        // The game helps players who have lost several times in a row.
        if (_losses < EventLevelSample.LossesBeforeHelp) return match;
        var isWon = random.NextDouble() < winsAfterLosses;
        return match.IsWon == isWon ? match : matches.Where(other => other.IsWon == isWon).DefaultIfEmpty(match).First();
    }

    private void Lose()
    {
        _losses++;
        _streaks.ClearStreak(_progress.NextLevel);
    }

    private void Win(int stars)
    {
        var level = _progress.NextLevel;
        _losses = 0;
        if (_streaks.TryIncreaseStreak() && _streaks.HasOutstandingReward(out _)) tally.Completed++;
        // After the last level, start over. The real map keeps getting new levels.
        _progress.NextLevel = level < SagaProgression.LastLevel ? level + 1 : FirstLevel;
        _races.TryAddStars(stars);
        tally.LevelGems += GetGems(level);
        _chestStars += stars;
        if (_chestStars < StarsPerChest) return;
        _chestStars = 0;
        tally.LevelGems += GetAverageChestGems("star", level);
    }

    /// <summary>Returns what a level pays. Every tenth one has a boss, who pays more and guards a chest.</summary>
    private static double GetGems(int level)
    {
        const int usual = 5, fromBoss = 20, fromHundredthLevel = 100;
        if (level % 10 != 0) return usual;
        var bonus = level % 100 == 0 ? fromHundredthLevel : fromBoss;
        return usual + bonus + GetAverageChestGems("boss", level);
    }

    private static double GetAverageChestGems(string type, int level) => Get<IChestConfigProvider>().GetChestsOfType(type)
        .Where(chest => chest.HasLevel(level))
        .Select(static chest => (chest.MinJewels + chest.MaxJewels) / 2.0)
        .DefaultIfEmpty(0)
        .Average();
}
