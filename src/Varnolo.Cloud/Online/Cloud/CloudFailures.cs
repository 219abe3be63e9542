using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud;

public static class CloudFailures
{
    /// <summary>For a word to the cloud that nobody waits for. That the line is away is an ordinary state, and no error.</summary>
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
