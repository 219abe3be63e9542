using Stagix;

namespace Varnolo.Online.Cloud;

public static class CloudFailures
{
    /// <summary>For a word to the cloud that nobody waits for. That the line is away is an ordinary state, and no error.</summary>
    public static async void LogCloudFailure(this Task task, string message)
    {
        try
        {
            await task;
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            Log.Warning($"{message}: {exception.Message}");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, message);
        }
    }
}
