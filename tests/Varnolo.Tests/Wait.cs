using Varnolo.Online.Cloud;

namespace Varnolo.Tests;

static class Wait
{
    /// <summary>Waits until other threads have made the condition true, and fails if they don't within a minute.</summary>
    public static async Task Until(Func<bool> condition, CancellationToken stop)
    {
        using var timeout = CancellationTokenSource.CreateLinkedTokenSource(stop);
        timeout.CancelAfter(TimeSpan.FromSeconds(60));
        while (!condition()) await Task.Delay(1, timeout.Token);
    }

    /// <summary>Repeats the work while the cloud is unavailable, as it may be on a busy machine. Fails after a minute.</summary>
    public static async Task UntilSuccessful(Func<Task> work)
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
