using Varnolo.Online.Cloud;

namespace Varnolo.Tests;

static class Soon
{
    /// <summary>Waits until other threads have made the condition true, and fails if they don't within a minute.</summary>
    public static async Task Holds(Func<bool> condition, CancellationToken stop)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(stop);
        patience.CancelAfter(TimeSpan.FromSeconds(60));
        while (!condition()) await Task.Delay(1, patience.Token);
    }

    /// <summary>Retries the work as the game does on a busy machine, and fails only if the cloud is unavailable for a minute.</summary>
    public static async Task Succeeds(Func<Task> work)
    {
        for (var end = Environment.TickCount64 + 60_000; ;)
        {
            try
            {
                await work();
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable && Environment.TickCount64 < end) { }
        }
    }
}
