/*
 * Tests how lives are reserved, spent, regenerated and made infinite. Lives takes its time from a
 * Clock with two independent counters: Seconds moves the wall clock and Played the monotonic
 * timestamp. Moving only Seconds imitates a sleeping computer, a closed game or a wrong clock,
 * while Play moves both as in a running game. The constructor connects Lives to stub services that
 * allow 5 lives and give a new one every 1800 seconds.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tests.Save;

namespace Varnolo.Tests.Players;

public class LivesTests
{
    private const int Period = 1800, SafeLevel = 4, Level = 5;

    private readonly Clock _clock = new();
    private readonly Lives _lives;

    public LivesTests()
    {
        _lives = new(_clock) { SagaLives = new() };
        var registry = new ServiceRegistry();
        registry.RegisterService<ISaveGame>(new SaveGame());
        registry.RegisterService<ISagaLivesConfigProvider>(new Config());
        registry.RegisterService(_lives);
        registry.ResolveServiceDependencies(null);
    }

    private SagaLives Record => _lives.SagaLives!;

    private long TicksIn(int seconds) => _clock.GetUtcNow().AddSeconds(seconds).Ticks;

    [Fact]
    public void Starting_a_level_reserves_a_life_that_is_spent_only_on_a_loss()
    {
        Assert.Equal(3, _lives.Count);
        Assert.Equal(2, _lives.MissingCount);
        Assert.False(_lives.IsFull);
        Assert.False(_lives.IsRegenerating);
        // Level 4 is still safe and reserves nothing; level 5 takes one life out of Count until
        // ClearReserved gives it back.
        Assert.True(_lives.TryReserve(SafeLevel) && _lives.Count == 3);
        Assert.True(_lives.TryReserve(Level) && _lives.Count == 2);
        _lives.ClearReserved();
        Assert.Equal(3, _lives.Count);

        _lives.TryReserve(Level);
        _lives.TrySpendAtLevel(Level);
        Assert.Equal(2, _lives.Count);
        Assert.Equal(TimeSpan.FromSeconds(Period), _lives.TimeToNextLife);
        _lives.Spend();
        _lives.Spend();
        Assert.False(_lives.TryReserve(Level));

        _clock.Seconds += Period;
        _lives.CheckRegeneration();
        Assert.Equal(1, _lives.Count);
        Assert.Equal(TimeSpan.FromSeconds(Period), _lives.TimeToNextLife);
        // Given lives may exceed the maximum of 5: 1 + 6 = 7, and regeneration stops.
        _lives.ForceAdd(6);
        Assert.Equal(7, _lives.Count);
        Assert.True(_lives.IsFull);
        Assert.False(_lives.IsRegenerating);
    }

    [Theory]
    // Lives, reserved lives and seconds since the next life was due, then the expected lives and seconds to the next one.
    [InlineData(3, 1, 4000, 4, Period)]
    [InlineData(3, 0, 4000, 5, 0)]
    [InlineData(1, 0, 100, 2, 1700)]
    [InlineData(1, 0, -50, 1, 50)]
    [InlineData(1, 1, -50, 0, 50)]
    // The clock has been set back, or the save doesn't say when the next life is due.
    [InlineData(1, 0, -90000, 1, Period)]
    [InlineData(3, 0, null, 3, Period)]
    public void Lives_regenerate_while_the_game_is_closed_and_an_abandoned_level_costs_a_life(
        int lives, int reserved, int? secondsSinceDue, int expectedLives, int secondsToNext)
    {
        Record.CurrentLives = lives;
        Record.ReservedLives = reserved;
        // A positive number puts the due time in the past; null becomes 0 ticks, which stands for
        // no due time.
        Record.NextLifeTicks = secondsSinceDue is { } seconds ? TicksIn(-seconds) : 0;
        Record.LastRegeneratedLifeTicks = TicksIn(-90000);
        // Time is credited before the reserved life is taken. With 3 lives, 1 reserved and 4000
        // seconds overdue, the due life and two more periods fill up to 5, then the loss leaves 4
        // and a whole period begins. With 1 life and 100 seconds overdue, one life is added and
        // 1800 - 100 = 1700 seconds remain.
        _lives.RegenerateOnLoad();
        _lives.CheckRegeneration();
        Assert.Equal(expectedLives, Record.CurrentLives);
        Assert.Equal(0, Record.ReservedLives);
        Assert.Equal(secondsToNext, (int)_lives.TimeToNextLife.TotalSeconds);
    }

    [Fact]
    public void Lives_regenerate_while_the_computer_is_asleep()
    {
        for (var i = 0; i < 3; i++) _lives.Spend();
        _clock.Seconds += 3 * Period + 100;
        _lives.CheckRegeneration();
        Assert.Equal(3, _lives.Count);
        // The 5500 seconds since the first loss give three lives, and the 100 left over already
        // count towards the fourth.
        Assert.Equal(Period - 100, (int)_lives.TimeToNextLife.TotalSeconds);
        _clock.Seconds += 86400;
        _lives.CheckRegeneration();
        Assert.Equal(5, _lives.Count);
        Assert.False(_lives.IsRegenerating);
    }

    [Fact]
    public void Periods_of_infinite_lives_add_up_and_do_not_expire_during_a_match()
    {
        _lives.ActivateInfiniteFor(TimeSpan.FromMinutes(30));
        _lives.ActivateInfiniteFor(TimeSpan.FromMinutes(30));
        Assert.Equal(TimeSpan.FromMinutes(60), _lives.InfiniteRemainingDuration);
        _lives.StartMatch();
        _clock.Seconds += 4000;
        // The hour ran out 400 seconds ago, but the match began within it, so this loss costs
        // nothing.
        _lives.TrySpendAtLevel(Level);
        Assert.Equal(3, _lives.Count);
        // Without the stored start, the expired hour no longer protects the player and the next
        // loss costs a life: 5 - 1 = 4.
        _lives.ClearInfiniteStart();
        // Two lives have been regenerated in the meantime.
        _lives.TrySpendAtLevel(Level);
        Assert.Equal(4, _lives.Count);
    }

    [Theory]
    // The clock is a day behind or ahead.
    [InlineData(-86400, 50)]
    [InlineData(86400, 0)]
    public void A_wrong_clock_neither_extends_nor_consumes_infinite_lives(int clockErrorSeconds, int minutesLeft)
    {
        // After 10 of 60 minutes, 50 are left. A clock set back still shows 50, not a day more,
        // and one set ahead shows 0. After 20 more minutes of play, 30 are left in both cases once
        // the clock is right again.
        _lives.ActivateInfiniteFor(TimeSpan.FromMinutes(60));
        Play(10);
        _clock.Seconds += clockErrorSeconds;
        Assert.Equal(minutesLeft, _lives.InfiniteRemainingDuration.TotalMinutes);
        Play(20);
        Assert.Equal(Math.Max(0, minutesLeft - 20), _lives.InfiniteRemainingDuration.TotalMinutes);
        _clock.Seconds -= clockErrorSeconds;
        Assert.Equal(30, _lives.InfiniteRemainingDuration.TotalMinutes);
        Play(30);
        // Once the hour has been played, setting the clock back must not revive it.
        _clock.Seconds -= 86400;
        Assert.False(_lives.IsInfinite);
    }

    /// <summary>Lets time pass while the game is running.</summary>
    private void Play(int minutes)
    {
        _clock.Seconds += minutes * 60;
        _clock.Played += minutes * 60;
        _lives.CheckRegeneration();
    }

    private sealed class Clock : TimeProvider
    {
        public int Seconds { get; set; }
        public int Played { get; set; }
        /// <summary>
        /// One timestamp unit is one second, so Played can be returned as it is.
        /// </summary>
        public override long TimestampFrequency => 1;
        public override long GetTimestamp() => Played;
        public override DateTimeOffset GetUtcNow() => new DateTimeOffset(2030, 1, 1, 0, 0, 0, TimeSpan.Zero).AddSeconds(Seconds);
    }

    private sealed class SaveGame : TestService, ISaveGame
    {
        public int NextLevel => 1;
        public void ScheduleSave() { }
    }

    private sealed class Config : TestService, ISagaLivesConfigProvider
    {
        public SagaLivesConfigData Data { get; } = new();
        public int MaxSagaLives => 5;
        public int SecondsToRegenerateSagaLife => Period;
        public int MaxSafeLevel => SafeLevel;
        public string ConfigTypeName => nameof(Config);
        public bool IsBakedBaselineDataUpToDate => true;
        public Task Initialize(bool force) => Task.CompletedTask;
    }
}
