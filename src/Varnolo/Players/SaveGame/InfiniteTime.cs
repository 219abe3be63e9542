namespace Varnolo.Players.SaveGame;

/// <summary>
/// The time for which the player has infinite lives. It runs out at a fixed time, or earlier if the player
/// has spent that long in the game. So setting the clock back doesn't extend it.
/// </summary>
internal sealed class InfiniteTime(SagaLives record, TimeProvider clock)
{
    /// <summary>When the played time was last deducted from the record, as a timestamp of the clock.</summary>
    private long _deductedAt = clock.GetTimestamp();

    public TimeSpan Remaining
    {
        get
        {
            var untilEnd = record.InfiniteLivesEnd - NowTicks;
            var notPlayedYet = record.InfiniteLivesLength - PlayedTicks;
            return TimeSpan.FromTicks(Math.Max(0, Math.Min(untilEnd, notPlayedYet)));
        }
    }

    private long NowTicks => clock.GetUtcNow().Ticks;

    private long PlayedTicks => clock.GetElapsedTime(_deductedAt).Ticks;

    public void SetEnd(DateTime end)
    {
        DeductPlayedTime();
        record.InfiniteLivesEnd = end.Ticks;
        record.InfiniteLivesLength = Math.Max(0, end.Ticks - NowTicks);
    }

    /// <summary>Adds to the remaining time, or starts now if there is none.</summary>
    public void Extend(TimeSpan duration)
    {
        DeductPlayedTime();
        if (Remaining == TimeSpan.Zero)
        {
            record.InfiniteLivesEnd = NowTicks;
            record.InfiniteLivesLength = 0;
        }
        record.InfiniteLivesEnd = Math.Min(DateTime.MaxValue.Ticks, record.InfiniteLivesEnd + duration.Ticks);
        record.InfiniteLivesLength = Math.Min(DateTime.MaxValue.Ticks, record.InfiniteLivesLength + duration.Ticks);
    }

    /// <summary>Deducts the time that the player has spent in the game since the last call.</summary>
    public void DeductPlayedTime()
    {
        // If the length is 0, either no time is left or the save only contains the end. Calculating it from the end is right in both cases.
        if (record.InfiniteLivesLength == 0) record.InfiniteLivesLength = Math.Max(0, record.InfiniteLivesEnd - NowTicks);
        else
        {
            record.InfiniteLivesLength = Math.Max(0, record.InfiniteLivesLength - PlayedTicks);
            if (record.InfiniteLivesLength == 0) record.InfiniteLivesEnd = 0;
        }
        _deductedAt = clock.GetTimestamp();
    }
}
