using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Players.SaveGame;

/// <summary>A snapshot of the player's lives.</summary>
/// <param name="Count">The number of available lives, without reserved ones.</param>
/// <param name="HasLives">Whether any lives are available, ignoring infinite lives.</param>
/// <param name="InfiniteEndTime">When infinite lives end, in UTC ticks.</param>
public readonly record struct LivesSnapshot(
    int Count, int MissingCount, bool HasLives, bool IsFull, bool IsInfinite, TimeSpan TimeToNextLife, TimeSpan InfiniteRemainingDuration,
    long InfiniteEndTime);

/// <summary>
/// The rules for lives. Starting a level reserves a life, which is returned after a win and spent after a loss. Lives regenerate over
/// time, even while the game is closed. They can be infinite for a limited time, or until the end of a match that started in that time.
/// </summary>
public sealed partial class Lives(TimeProvider? clock = null) : BaseService(autoInitialize: false), ILives
{
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly Lock _lock = new();

    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }

    private bool _infiniteMatchStarted;

    /// <summary>When the remaining time of infinite lives was last updated, as a timestamp of the clock.</summary>
    private long _infiniteTimeDeductedAt;

    /// <summary>The saved record. Null before the save is loaded.</summary>
    public SagaLives? SagaLives
    {
        get;
        internal set
        {
            field = value;
            _infiniteTimeDeductedAt = _clock.GetTimestamp();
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

    /// <summary>Whether the last run of the game ended during a level, which has cost a life.</summary>
    public bool HasPaidForLeaving { get; private set; }

    public bool IsRegenerating => SagaLives is { NextLifeTicks: > 0 };

    private long NowTicks => _clock.GetUtcNow().Ticks;
    private long RegenerationTicks => SagaLivesConfig.SecondsToRegenerateSagaLife * TimeSpan.TicksPerSecond;

    public LivesSnapshot GetSnapshot()
    {
        lock (_lock)
        {
            if (SagaLives is not { } lives) return new() { MissingCount = SagaLivesConfig.MaxSagaLives };
            var now = NowTicks;
            var maxLives = SagaLivesConfig.MaxSagaLives;
            var count = Math.Max(0, lives.CurrentLives - lives.ReservedLives);
            var infiniteTicks = GetInfiniteTicks(lives);
            return new(
                count, Math.Max(0, maxLives - count), count > 0, count >= maxLives, infiniteTicks > 0 || _infiniteMatchStarted,
                TimeSpan.FromTicks(count >= maxLives ? 0 : Math.Max(0, lives.NextLifeTicks - now)), TimeSpan.FromTicks(infiniteTicks), lives.InfiniteLivesEnd);
        }
    }

    /// <summary>Whether the player can lose the level without losing a life.</summary>
    public bool IsLevelSafe(int level) => level <= SagaLivesConfig.MaxSafeLevel || IsInfinite;

    public bool HasLifeFor(int level) => IsLevelSafe(level) || HasLives;

    /// <summary>Reserves a life, unless losing the level wouldn't cost one. Returns false if a life is needed, but none is available.</summary>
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

    /// <summary>Spends a life for a lost level. Returns false if the level doesn't cost one.</summary>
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

    /// <summary>Adds the lives that have regenerated. Called every second.</summary>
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
        lives.LastRegeneratedLifeTicks = NowTicks;
    });

    public void ForceAdd(int amount)
    {
        if (amount >= 1) Change(lives => lives.CurrentLives = (int)Math.Min(int.MaxValue, (long)lives.CurrentLives + amount));
    }

    /// <summary>Gives back the life that the player lost for leaving a match. Called if they had already won it, or if it doesn't count.</summary>
    public void GiveBackForLeaving()
    {
        ForceAdd(1);
        HasPaidForLeaving = false;
    }

    public void ActivateInfiniteUntil(DateTime end) => Change(lives =>
    {
        lives.InfiniteLivesEnd = end.Ticks;
        lives.InfiniteLivesLength = Math.Max(0, end.Ticks - NowTicks);
    });

    public void ActivateInfiniteFor(TimeSpan duration) => Change(lives =>
    {
        var (end, length) = GetInfiniteTicks(lives) > 0 ? (lives.InfiniteLivesEnd, lives.InfiniteLivesLength) : (NowTicks, 0);
        lives.InfiniteLivesEnd = Math.Min(DateTime.MaxValue.Ticks, end + duration.Ticks);
        lives.InfiniteLivesLength = Math.Min(DateTime.MaxValue.Ticks, length + duration.Ticks);
    });

    /// <summary>Called when a match starts. If lives are infinite at this point, they stay infinite until the match ends.</summary>
    public void StartMatch() => _infiniteMatchStarted = SagaLives is { } lives && GetInfiniteTicks(lives) > 0;

    public void ClearInfiniteStart() => _infiniteMatchStarted = false;

    /// <summary>
    /// Adds the lives that have regenerated while the game was closed, and spends one if the player left during a level.
    /// </summary>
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
                Log.Error("[Lives] Lives have not been loaded yet");
                return;
            }
            CatchUp(lives);
            change(lives);
            ScheduleNextLife(lives);
            SaveGame.ScheduleSave();
        }
    }

    /// <summary>Updates the record to the current time. Returns whether lives have regenerated.</summary>
    private bool CatchUp(SagaLives lives)
    {
        DeductInfiniteTime(lives);
        var now = NowTicks;
        // If the clock has been set back, shorten the wait for the next life to the normal time.
        lives.NextLifeTicks = Math.Min(lives.NextLifeTicks, now + RegenerationTicks);
        var before = lives.CurrentLives;
        // Start each life's time when the previous one regenerated, not now. The computer may have been asleep for a day.
        while (IsRegenerating && lives.NextLifeTicks <= now && lives.CurrentLives < SagaLivesConfig.MaxSagaLives)
        {
            lives.CurrentLives++;
            lives.LastRegeneratedLifeTicks = lives.NextLifeTicks;
            lives.NextLifeTicks += RegenerationTicks;
        }
        ScheduleNextLife(lives);
        return lives.CurrentLives > before;
    }

    private void ScheduleNextLife(SagaLives lives)
    {
        if (lives.CurrentLives >= SagaLivesConfig.MaxSagaLives) lives.NextLifeTicks = 0;
        else if (!IsRegenerating) lives.NextLifeTicks = NowTicks + RegenerationTicks;
    }

    /// <summary>
    /// Returns the remaining time of infinite lives. It runs out at a fixed time, or earlier if the
    /// player has spent that long in the game. So setting the clock back doesn't extend it.
    /// </summary>
    private long GetInfiniteTicks(SagaLives lives) =>
        Math.Max(0, Math.Min(lives.InfiniteLivesEnd - NowTicks, lives.InfiniteLivesLength - _clock.GetElapsedTime(_infiniteTimeDeductedAt).Ticks));

    private void DeductInfiniteTime(SagaLives lives)
    {
        // Some saves only contain the end time, so calculate the remaining time from it.
        if (lives.InfiniteLivesLength == 0) lives.InfiniteLivesLength = Math.Max(0, lives.InfiniteLivesEnd - NowTicks);
        else
        {
            lives.InfiniteLivesLength = Math.Max(0, lives.InfiniteLivesLength - _clock.GetElapsedTime(_infiniteTimeDeductedAt).Ticks);
            if (lives.InfiniteLivesLength == 0) lives.InfiniteLivesEnd = 0;
        }
        _infiniteTimeDeductedAt = _clock.GetTimestamp();
    }
}
