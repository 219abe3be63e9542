using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud;

public static class CloudFailures
{
    /// <summary>Logs the failure of a request that isn't awaited. Being offline is normal, so that only causes a warning.</summary>
    public static void LogCloudFailure(this Task task, string message)
    {
        Wait().LogFailure(message);

        async Task Wait()
        {
            try
            {
                await task;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                Log.Warning($"{message}: {exception.Message}");
            }
        }
    }
}
