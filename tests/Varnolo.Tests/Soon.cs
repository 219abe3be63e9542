using Varnolo.Online.Cloud;

namespace Varnolo.Tests;

static class Soon
{
    /// <summary>Goes on as soon as something has happened on other threads, and fails when it does not.</summary>
    public static async Task Holds(Func<bool> condition, CancellationToken stop)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(stop);
        patience.CancelAfter(TimeSpan.FromSeconds(60));
        while (!condition()) await Task.Delay(1, patience.Token);
    }

    /// <summary>Does what games do on a busy machine: they try again, and fail only when the cloud stays away.</summary>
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
