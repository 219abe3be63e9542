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
}
