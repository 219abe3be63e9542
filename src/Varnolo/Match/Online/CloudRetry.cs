using Varnolo.Online.Cloud;

namespace Varnolo.Match.Online;

/// <summary>Retries requests during short connection failures. Used when another player is waiting for the result.</summary>
internal static class CloudRetry
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    /// <exception cref="CloudException">The cloud is still unavailable after the timeout.</exception>
    public static async Task<T> RetryWhileUnavailable<T>(this TimeProvider clock, TimeSpan timeout, Func<Task<T>> request)
    {
        var deadline = clock.GetUtcNow() + timeout;
        while (true)
        {
            try
            {
                return await request();
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable && clock.GetUtcNow() < deadline)
            {
                await Task.Delay(Pause, clock);
            }
        }
    }

    /// <inheritdoc cref="RetryWhileUnavailable{T}"/>
    public static Task RetryWhileUnavailable(this TimeProvider clock, TimeSpan timeout, Func<Task> request) => clock.RetryWhileUnavailable(timeout, async () =>
    {
        await request();
        return true;
    });
}
