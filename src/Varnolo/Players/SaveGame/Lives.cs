using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Players.SaveGame;

/// <summary>The player's lives at one moment.</summary>
/// <param name="Count">Those that can be used; reserved ones cannot.</param>
/// <param name="HasLives">Infinite lives do not count here.</param>
/// <param name="InfiniteEndTime">In UTC ticks.</param>
public readonly record struct LivesSnapshot(
    int Count, int MissingCount, bool HasLives, bool IsFull, bool IsInfinite, TimeSpan TimeToNextLife, TimeSpan InfiniteRemainingDuration,
    long InfiniteEndTime);

/// <summary>
/// The rules of saga lives. A level reserves one; a win gives it back and a loss spends it. Spent ones come back with
/// time, also while the game is closed. For some while lives may be infinite, and a match that began then ends so.
/// </summary>
public sealed partial class Lives(TimeProvider? clock = null) : BaseService(autoInitialize: false), ILives
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly Lock _lock = new();

    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }

    private bool _infiniteMatchStarted;

    /// <summary>Until when the time of infinite lives is counted, as a timestamp.</summary>
    private long _counted;

    /// <summary>Null before the save is loaded.</summary>
    public SagaLives? SagaLives
    {
        get;
        internal set
        {
            field = value;
            _counted = _clock.GetTimestamp();
        }
    }

    public int Count => GetSnapshot().Count;
    public int MissingCount => GetSnapshot().MissingCount;
    public bool HasLives => GetSnapshot().HasLives;
    public bool IsFull => GetSnapshot().IsFull;
    public bool IsInfinite => GetSnapshot().IsInfinite;
    public TimeSpan TimeToNextLife => GetSnapshot().TimeToNextLife;
    public TimeSpan InfiniteRemainingDuration => GetSnapshot().InfiniteRemainingDuration;
    public long InfiniteEndTime => GetSnapshot().InfiniteEndTime;

    /// <summary>The last run of the game ended in the middle of a level, and that has cost a life.</summary>
    public bool HasPaidForLeaving { get; private set; }

    public bool IsRegenerating => SagaLives is { NextLifeTicks: > 0 };

    private long Now => _clock.GetUtcNow().Ticks;
    private long Period => SagaLivesConfig.SecondsToRegenerateSagaLife * TimeSpan.TicksPerSecond;

    public LivesSnapshot GetSnapshot()
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives) return new() { MissingCount = SagaLivesConfig.MaxSagaLives };
            var now = Now;
            var most = SagaLivesConfig.MaxSagaLives;
            var count = Math.Max(0, lives.CurrentLives - lives.ReservedLives);
            var infinite = GetInfiniteTicks(lives);
            return new(
                count, Math.Max(0, most - count), count > 0, count >= most, infinite > 0 || _infiniteMatchStarted,
                TimeSpan.FromTicks(count >= most ? 0 : Math.Max(0, lives.NextLifeTicks - now)), TimeSpan.FromTicks(infinite), lives.InfiniteLivesEnd);
        }
    }

    /// <summary>Whether a lost match on the level costs nothing.</summary>
    public bool IsLevelSafe(int level) => level <= SagaLivesConfig.MaxSafeLevel || IsInfinite;

    public bool HasLifeFor(int level) => IsLevelSafe(level) || HasLives;

    /// <summary>Sets a life aside for a level; false when there is none.</summary>
    public bool TryReserve(int level)
    {
        lock (_lock)
        {
            if (IsLevelSafe(level)) return true;
            if (!HasLives || SagaLives is not { } lives) return false;
            lives.ReservedLives++;
            SaveGame.ScheduleSave();
            return true;
        }
    }

    public void ClearReserved()
    {
        if (SagaLives is { } lives) lives.ReservedLives = 0;
    }

    public void Spend() => Change(lives =>
    {
        lives.CurrentLives = Math.Max(0, lives.CurrentLives - 1);
        lives.ReservedLives = 0;
    });

    /// <summary>Answers whether the lost level has cost one.</summary>
    public bool TrySpendAtLevel(int level)
    {
        if (IsLevelSafe(level)) return false;
        Spend();
        return true;
    }

    public void TrySpend()
    {
        if (!IsInfinite) Spend();
    }

    /// <summary>Gives back the lives that are due. Called every second.</summary>
    public void CheckRegeneration()
    {
        lock (_lock)
        {
            if (SagaLives is { } lives && CatchUp(lives)) SaveGame.ScheduleSave();
        }
    }

    public void SetToFull() => Change(lives =>
    {
        lives.CurrentLives = SagaLivesConfig.MaxSagaLives;
        lives.LastRegeneratedLifeTicks = Now;
    });

    public void ForceAdd(int amount)
    {
        if (amount >= 1) Change(lives => lives.CurrentLives = (int)Math.Min(int.MaxValue, (long)lives.CurrentLives + amount));
    }

    /// <summary>What was left was won after all, or never counted.</summary>
    public void GiveBackForLeaving()
    {
        ForceAdd(1);
        HasPaidForLeaving = false;
    }

    public void ActivateInfiniteUntil(DateTime end) => Change(lives =>
    {
        lives.InfiniteLivesEnd = end.Ticks;
        lives.InfiniteLivesLength = Math.Max(0, end.Ticks - Now);
    });

    public void ActivateInfiniteFor(TimeSpan duration) => Change(lives =>
    {
        var (end, length) = GetInfiniteTicks(lives) > 0 ? (lives.InfiniteLivesEnd, lives.InfiniteLivesLength) : (Now, 0);
        lives.InfiniteLivesEnd = Math.Min(DateTime.MaxValue.Ticks, end + duration.Ticks);
        lives.InfiniteLivesLength = Math.Min(DateTime.MaxValue.Ticks, length + duration.Ticks);
    });

    /// <summary>Called when a match begins: under infinite lives it ends under them, however long it takes.</summary>
    public void StartMatch() => _infiniteMatchStarted = SagaLives is { } lives && GetInfiniteTicks(lives) > 0;

    public void ClearInfiniteStart() => _infiniteMatchStarted = false;

    /// <summary>Settles what happened while the game was closed: lives have come back, and a level that was left costs one.</summary>
    public void RegenerateOnLoad()
    {
        if (SagaLives == null) return;
        Change(lives =>
        {
            if (lives.ReservedLives == 0) return;
            Spend();
            HasPaidForLeaving = true;
        });
    }

    protected override Task OnInitialize() => SaveGame.Initialize();

    private void Change(Action<SagaLives> change)
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives)
            {
                Log.Error("[Lives] The lives are not loaded yet");
                return;
            }
            CatchUp(lives);
            change(lives);
            ScheduleNextLife(lives);
            SaveGame.ScheduleSave();
        }
    }

    /// <summary>Brings the record up to this moment. Answers whether lives have come back.</summary>
    private bool CatchUp(SagaLives lives)
    {
        CountInfiniteTime(lives);
        var now = Now;
        // After a clock was set back, nobody waits for a life until it has caught up again.
        lives.NextLifeTicks = Math.Min(lives.NextLifeTicks, now + Period);
        var before = lives.CurrentLives;
        // Each counts from the one before it and not from now: the computer may have slept for a day.
        while (IsRegenerating && lives.NextLifeTicks <= now && lives.CurrentLives < SagaLivesConfig.MaxSagaLives)
        {
            lives.CurrentLives++;
            lives.LastRegeneratedLifeTicks = lives.NextLifeTicks;
            lives.NextLifeTicks += Period;
        }
        ScheduleNextLife(lives);
        return lives.CurrentLives > before;
    }

    private void ScheduleNextLife(SagaLives lives)
    {
        if (lives.CurrentLives >= SagaLivesConfig.MaxSagaLives) lives.NextLifeTicks = 0;
        else if (!IsRegenerating) lives.NextLifeTicks = Now + Period;
    }

    /// <summary>
    /// Infinite lives end at their time, and no later than after as much time in the game as they were granted for: a clock that
    /// is set back makes no more of them, and one that is right again has taken none away.
    /// </summary>
    private long GetInfiniteTicks(SagaLives lives) =>
        Math.Max(0, Math.Min(lives.InfiniteLivesEnd - Now, lives.InfiniteLivesLength - _clock.GetElapsedTime(_counted).Ticks));

    private void CountInfiniteTime(SagaLives lives)
    {
        // A save may know the end alone.
        if (lives.InfiniteLivesLength == 0) lives.InfiniteLivesLength = Math.Max(0, lives.InfiniteLivesEnd - Now);
        else
        {
            lives.InfiniteLivesLength = Math.Max(0, lives.InfiniteLivesLength - _clock.GetElapsedTime(_counted).Ticks);
            if (lives.InfiniteLivesLength == 0) lives.InfiniteLivesEnd = 0;
        }
        _counted = _clock.GetTimestamp();
    }
}
