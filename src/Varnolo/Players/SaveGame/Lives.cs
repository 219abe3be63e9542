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

    /// <summary>Null before the save is loaded.</summary>
    public SagaLives? SagaLives { get; internal set; }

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

    public LivesSnapshot GetSnapshot()
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives) return new() { MissingCount = SagaLivesConfig.MaxSagaLives };
            var now = Now;
            var most = SagaLivesConfig.MaxSagaLives;
            var count = Math.Max(0, lives.CurrentLives - lives.ReservedLives);
            var isInfinite = now < lives.InfiniteLivesEnd || _infiniteMatchStarted;
            return new(
                count, Math.Max(0, most - count), count > 0, count >= most, isInfinite,
                count >= most ? TimeSpan.Zero : Until(lives.NextLifeTicks), isInfinite ? Until(lives.InfiniteLivesEnd) : TimeSpan.Zero, lives.InfiniteLivesEnd);

            TimeSpan Until(long ticks) => TimeSpan.FromTicks(Math.Max(0, ticks - now));
        }
    }

    /// <summary>Whether a lost match on the level costs nothing.</summary>
    public bool IsLevelSafe(int level) => level <= SagaLivesConfig.MaxSafeLevel || IsInfinite;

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
        TryScheduleNextLife(lives, 0);
    });

    public void TrySpendAtLevel(int level)
    {
        if (!IsLevelSafe(level)) Spend();
    }

    public void TrySpend()
    {
        if (!IsInfinite) Spend();
    }

    public void RegenerateLife() => Change(lives =>
    {
        if (!IsFull)
        {
            lives.CurrentLives = Math.Min(SagaLivesConfig.MaxSagaLives, lives.CurrentLives + 1);
            lives.LastRegeneratedLifeTicks = Now;
        }
        TryScheduleNextLife(lives, 0);
    });

    /// <summary>Gives back the lives that are due. Called every second.</summary>
    public void CheckRegeneration()
    {
        lock (_lock)
        {
            ForgetFuture();
            while (IsRegenerating && Now >= SagaLives!.NextLifeTicks && !IsFull) RegenerateLife();
        }
    }

    /// <summary>After a clock was set back, nobody waits for a life until it has caught up again.</summary>
    private void ForgetFuture()
    {
        if (SagaLives is not { } lives) return;
        var now = Now;
        var latest = Now + SagaLivesConfig.SecondsToRegenerateSagaLife * TimeSpan.TicksPerSecond;
        if (lives.NextLifeTicks > latest) lives.NextLifeTicks = latest;
        if (lives.LastRegeneratedLifeTicks > now) lives.LastRegeneratedLifeTicks = now;
        if (lives.InfiniteLivesLength > 0) lives.InfiniteLivesEnd = Math.Min(lives.InfiniteLivesEnd, now + lives.InfiniteLivesLength);
    }

    public void SetToFull() => Change(lives =>
    {
        lives.CurrentLives = SagaLivesConfig.MaxSagaLives;
        lives.NextLifeTicks = 0;
        lives.LastRegeneratedLifeTicks = Now;
    });

    public void ForceAdd(int amount)
    {
        if (amount >= 1) Change(lives =>
        {
            lives.CurrentLives = (int)Math.Min(int.MaxValue, (long)lives.CurrentLives + amount);
            TryScheduleNextLife(lives, 0);
        });
    }

    public void ActivateInfiniteUntil(DateTime end) => Change(lives => SetInfinite(lives, end.Ticks));

    public void ActivateInfiniteFor(TimeSpan duration) =>
        Change(lives => SetInfinite(lives, Math.Min(DateTime.MaxValue.Ticks, Math.Max(Now, lives.InfiniteLivesEnd) + duration.Ticks)));

    /// <summary>Called when a match begins: under infinite lives it ends under them, however long it takes.</summary>
    public void StartMatch() => _infiniteMatchStarted = SagaLives is { } lives && Now < lives.InfiniteLivesEnd;

    public void ClearInfiniteStart() => _infiniteMatchStarted = false;

    /// <summary>
    /// Settles what happened while the game was closed: a level that was left costs its life, else lives have come back.
    /// </summary>
    public void RegenerateOnLoad()
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives) return;
            ForgetFuture();
            if (lives.ReservedLives >= 1)
            {
                lives.CurrentLives = Math.Max(0, lives.CurrentLives - 1);
                lives.ReservedLives = 0;
                HasPaidForLeaving = true;
                if (!IsRegenerating) TryScheduleNextLife(lives, 0);
            }
            else if (IsRegenerating)
            {
                var late = Now - lives.NextLifeTicks;
                if (late <= 0) return;
                var (periods, seconds) = Math.DivRem(late / TimeSpan.TicksPerSecond, SagaLivesConfig.SecondsToRegenerateSagaLife);
                lives.CurrentLives = (int)Math.Min(SagaLivesConfig.MaxSagaLives, lives.CurrentLives + periods + 1);
                TryScheduleNextLife(lives, (int)seconds);
            }
            // A new player begins with fewer lives than there is room for.
            else TryScheduleNextLife(lives, 0);
            SaveGame.ScheduleSave();
        }
    }

    protected override Task OnInitialize() => SaveGame.Initialize();

    private void SetInfinite(SagaLives lives, long end)
    {
        lives.InfiniteLivesEnd = end;
        lives.InfiniteLivesLength = Math.Max(0, end - Now);
    }

    private void Change(Action<SagaLives> change)
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives)
            {
                Log.Error("[Lives] The lives are not loaded yet");
                return;
            }
            change(lives);
            SaveGame.ScheduleSave();
        }
    }

    private void TryScheduleNextLife(SagaLives lives, int alreadyPassedSeconds)
    {
        if (lives.CurrentLives >= SagaLivesConfig.MaxSagaLives)
        {
            lives.NextLifeTicks = 0;
            return;
        }
        var now = Now;
        if (lives.NextLifeTicks > now) return;
        var from = lives is { NextLifeTicks: not 0, LastRegeneratedLifeTicks: > 0 } ? lives.LastRegeneratedLifeTicks : now;
        lives.NextLifeTicks = from + Math.Max(1, SagaLivesConfig.SecondsToRegenerateSagaLife - alreadyPassedSeconds) * TimeSpan.TicksPerSecond;
    }
}
