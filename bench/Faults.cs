using Stagix;

namespace Bench;

/// <summary>Counts what goes wrong while somebody presses buttons, and tells it with the way there.</summary>
/// <param name="steps">How many of the last steps belong to that.</param>
sealed class Faults(int steps) : ILogSink
{
    /// <summary>The test store's window offers such trouble, and so does its switch in the middle of a payment; whoever presses everything gets it.</summary>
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
