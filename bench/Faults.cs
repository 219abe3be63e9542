using Stagix;

namespace Bench;

/// <summary>Collects errors while simulated players press buttons, and prints each with the steps that led to it.</summary>
/// <param name="maxSteps">The number of latest steps to print.</param>
sealed class Faults(int maxSteps) : ILogSink
{
    /// <summary>
    /// Errors that aren't faults of the game: players can trigger them in the test store's
    /// window, and they also occur if the store is switched off during a payment.
    /// </summary>
    private static readonly string[] Expected =
    [
        "[TransactionModule] Payment transaction timed out",
        "[StagixIAPService] Purchase failed because Purchasing was not initialized",
    ];

    private readonly Queue<string> _latestSteps = new();

    public int Count { get; private set; }

    public void AddStep(string step)
    {
        lock (_latestSteps)
        {
            _latestSteps.Enqueue(step);
            if (_latestSteps.Count > maxSteps) _latestSteps.Dequeue();
        }
    }

    public void Report(string fault)
    {
        lock (_latestSteps)
        {
            Count++;
            Console.WriteLine($"{fault}\n  after: {string.Join(" > ", _latestSteps)}");
        }
    }

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Error && !Array.Exists(Expected, message.StartsWith)) Report($"ERROR {message} {exception}");
    }
}
