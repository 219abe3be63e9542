namespace Varnolo.Economy.Spends;

/// <summary>More queries about countdowns.</summary>
internal static class CounterQueries
{
    extension(PersistentTimeCounter counter)
    {
        /// <summary>When the countdown ended, or null if it's still running.</summary>
        public DateTime? CompletionTime => counter.IsCompleted ? counter.TargetTime : null;
    }
}
