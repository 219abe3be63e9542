using Varnolo.Online.Cloud;

namespace Varnolo.Match.Online;

/// <summary>Retries a request that another player is waiting for, so that a short connection failure doesn't count as an answer.</summary>
internal static class CloudRetry
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    /// <exception cref="CloudException">The cloud was unavailable until the time was up.</exception>
    public static async Task<T> RetryWhileUnavailable<T>(this TimeProvider clock, TimeSpan patience, Func<Task<T>> ask)
    {
        var end = clock.GetUtcNow() + patience;
        while (true)
        {
            try
            {
                return await ask();
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable && clock.GetUtcNow() < end)
            {
                await Task.Delay(Pause, clock);
            }
        }
    }
}
