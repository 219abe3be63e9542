using System.Diagnostics.CodeAnalysis;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Players.SaveGame;

/// <summary>A snapshot of the player's lives.</summary>
public readonly record struct LivesSnapshot
{
    /// <summary>The number of available lives, without reserved ones.</summary>
    public int Count { get; init; }

    public int MissingCount { get; init; }

    /// <summary>Whether any lives are available, ignoring infinite lives.</summary>
    public bool HasLives { get; init; }

    public bool IsFull { get; init; }
    public TimeSpan TimeToNextLife { get; init; }
    public bool IsInfinite { get; init; }
    public TimeSpan InfiniteRemainingDuration { get; init; }

    /// <summary>When infinite lives end, in UTC ticks.</summary>
    public long InfiniteEndTime { get; init; }
}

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

    private InfiniteTime _infiniteTime = new(new(), clock ?? GameClock.Instance);

    /// <summary>Whether the match in progress started while lives were infinite.</summary>
    private bool _infiniteMatchStarted;

    /// <summary>The saved record. Null before the save is loaded.</summary>
    [DisallowNull]
    public SagaLives? SagaLives
    {
        get;
        internal set
        {
            field = value;
            _infiniteTime = new(value, _clock);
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
            var maxLives = SagaLivesConfig.MaxSagaLives;
            if (SagaLives is not { } lives) return new() { MissingCount = maxLives };
            var count = Math.Max(0, lives.CurrentLives - lives.ReservedLives);
            var isFull = count >= maxLives;
            var infiniteTimeLeft = _infiniteTime.Remaining;
            return new()
            {
                Count = count,
                MissingCount = Math.Max(0, maxLives - count),
                HasLives = count > 0,
                IsFull = isFull,
                TimeToNextLife = isFull ? TimeSpan.Zero : TimeSpan.FromTicks(Math.Max(0, lives.NextLifeTicks - NowTicks)),
                IsInfinite = infiniteTimeLeft > TimeSpan.Zero || _infiniteMatchStarted,
                InfiniteRemainingDuration = infiniteTimeLeft,
                InfiniteEndTime = lives.InfiniteLivesEnd,
            };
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

    /// <summary>Releases the reserved life. The caller schedules the save.</summary>
    public void ClearReserved()
    {
        lock (_lock)
        {
            if (SagaLives is { } lives) lives.ReservedLives = 0;
        }
    }

    /// <summary>Spends a life, even if lives are infinite.</summary>
    public void Spend() => CatchUpAndChange(SpendOne);

    /// <summary>Spends a life, unless lives are infinite.</summary>
    public void TrySpend()
    {
        if (!IsInfinite) Spend();
    }

    /// <summary>Spends a life for a lost level, unless the level is safe. Returns whether it has cost a life.</summary>
    public bool TrySpendAtLevel(int level)
    {
        if (IsLevelSafe(level)) return false;
        Spend();
        return true;
    }

    /// <summary>Adds the lives that have regenerated. Called every second.</summary>
    public void CheckRegeneration()
    {
        lock (_lock)
        {
            if (SagaLives is { } lives && CatchUp(lives)) SaveGame.ScheduleSave();
        }
    }

    public void SetToFull() => CatchUpAndChange(lives =>
    {
        lives.CurrentLives = SagaLivesConfig.MaxSagaLives;
        lives.LastRegeneratedLifeTicks = NowTicks;
    });

    public void ForceAdd(int amount)
    {
        if (amount >= 1) CatchUpAndChange(lives => lives.CurrentLives = (int)Math.Min(int.MaxValue, (long)lives.CurrentLives + amount));
    }

    /// <summary>Gives back the life that the player lost for leaving a match. Called if they had already won it, or if it doesn't count.</summary>
    public void ReturnLife()
    {
        ForceAdd(1);
        HasPaidForLeaving = false;
    }

    public void ActivateInfiniteUntil(DateTime end) => CatchUpAndChange(_ => _infiniteTime.SetEnd(end));

    public void ActivateInfiniteFor(TimeSpan duration) => CatchUpAndChange(_ => _infiniteTime.Extend(duration));

    /// <summary>Called when a match starts. If lives are infinite at this point, they stay infinite until the match ends.</summary>
    public void StartMatch() => _infiniteMatchStarted = _infiniteTime.Remaining > TimeSpan.Zero;

    public void ClearInfiniteStart() => _infiniteMatchStarted = false;

    /// <summary>
    /// Adds the lives that have regenerated while the game was closed, and spends one if the player left during a level.
    /// </summary>
    public void RegenerateOnLoad()
    {
        if (SagaLives != null) CatchUpAndChange(SpendForLeaving);
    }

    protected override Task OnInitialize() => SaveGame.Initialize();

    /// <summary>Spends a life if one is still reserved. It belongs to the level during which the player left.</summary>
    private void SpendForLeaving(SagaLives lives)
    {
        if (lives.ReservedLives == 0) return;
        SpendOne(lives);
        HasPaidForLeaving = true;
    }

    private static void SpendOne(SagaLives lives)
    {
        lives.CurrentLives = Math.Max(0, lives.CurrentLives - 1);
        lives.ReservedLives = 0;
    }

    /// <summary>Adds the lives that have regenerated, changes the record and schedules a save.</summary>
    private void CatchUpAndChange(Action<SagaLives> change)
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
        _infiniteTime.DeductPlayedTime();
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
}
