using Stagix;

namespace Bench;

/// <summary>Counts errors while buttons are pressed, and prints each with the steps that led to it.</summary>
/// <param name="steps">The number of latest steps to print.</param>
sealed class Faults(int steps) : ILogSink
{
    /// <summary>
    /// Errors that are expected, because the test store lets the player
    /// trigger them in its window, or by being switched off during a payment.
    /// </summary>
    private static readonly string[] Ordered =
    [
        "[TransactionModule] Payment transaction timed out",
        "[StagixIAPService] Purchase failed because Purchasing was not initialized",
    ];

    private readonly Queue<string> _way = new();

    public int Count { get; private set; }

    public void Add(string step)
    {
        lock (_way)
        {
            _way.Enqueue(step);
            if (_way.Count > steps) _way.Dequeue();
        }
    }

    public void Tell(string fault)
    {
        lock (_way)
        {
            Count++;
            Console.WriteLine($"{fault}\n  after: {string.Join(" > ", _way)}");
        }
    }

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Error && !Array.Exists(Ordered, message.StartsWith)) Tell($"ERROR {message} {exception}");
    }
}
